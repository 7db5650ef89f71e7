/**
 * Lets people choose a recipient for another part of the app, such as a Kiplet.
 */
import { SafeAreaView } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { onBackKey } from '#/platform/back-key';
import type { Options } from '#/platform/navigation';
import { checkRecipient } from '#/screens/payments/destination/check-recipient';
import { DestinationList } from '#/screens/payments/destination/destination-list';
import { DestinationSearch, type Recipient } from '#/screens/payments/destination/destination-search';
import type { ConcernName } from '#/services/payments/concerns';
import type { AccountAdvisory } from '#/services/resolver-service';
import { AccountRepository } from '#/storage/repositories';
import { ButtonPair, Footer, Header } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';

export interface DestinationPickerModalProps {
  /** Called before the picker closes. */
  onSelect?: (destination: Recipient, info: AccountAdvisory) => void;
  /** Called when the user closes the picker without a choice. */
  onClose?: () => void;
  /** `true` accepts a recipient that requires a tag without asking for the tag. */
  ignoreDestinationTag?: boolean;
}

export class DestinationPickerModal extends Closable<DestinationPickerModalProps> {
  static screenName = AppScreens.Modal.DestinationPicker;
  static options: Options = { popGesture: false };

  private readonly search = new DestinationSearch(AccountRepository.getAccounts().sorted('order'));
  private isLeaving = false;

  override componentDidMount(): void {
    this.untilClosed(
      this.search.subscribe(() => this.forceUpdate()),
      onBackKey(DestinationPickerModal.screenName, () => true),
      () => this.search.close(),
    );
  }

  private leave(tell: () => void): void {
    if (this.isLeaving) return;
    this.isLeaving = true;
    tell();
    void Navigator.dismissModal(DestinationPickerModal.screenName);
  }

  private readonly onClose = (): void => this.leave(() => this.props.onClose?.());

  private readonly checkAndNext = (): void => {
    // Accounts that nobody controls can be chosen here. The part of the app that sends the money has to check that.
    const accepted: ConcernName[] = ['BLACK_HOLE'];
    if (this.props.ignoreDestinationTag) accepted.push('TAG_REQUIRED');
    void checkRecipient({
      search: this.search,
      accepted,
      onAccepted: (recipient, advisory) => this.leave(() => this.props.onSelect?.(recipient, advisory)),
    });
  };

  override render() {
    const { destination, isLoading } = this.search;
    return (
      <SafeAreaView style={AppStyles.container} testID="destination-picker-modal">
        <Header centerComponent={{ text: Localize.t('global.destination') }} />
        <DestinationList hidesWhileSearching search={this.search} />
        <Footer safeArea>
          <ButtonPair
            back={{ icon: undefined, label: Localize.t('global.close'), onPress: this.onClose, testID: 'close-button' }}
            next={{ isDisabled: !destination, isLoading, onPress: this.checkAndNext, testID: 'next-button' }}
          />
        </Footer>
      </SafeAreaView>
    );
  }
}
