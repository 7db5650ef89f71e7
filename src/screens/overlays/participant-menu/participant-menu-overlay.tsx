/**
 * Shows what people can do with the address of another account.
 */
import { Component, createRef } from 'react';
import { View } from 'react-native';
import { openAddress } from '#/app/dialogs/open-address';
import { Navigator } from '#/app/navigation/navigator';
import { AppSizes, AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { GetAccountLink } from '#/ledger/network/explorer-links';
import type { Options } from '#/platform/navigation';
import { AccountElement } from '#/screens/components/account-element/account-element';
import { shareAddress } from '#/screens/overlays/share-address';
import { Arrivals } from '#/services/links/arrivals';
import { ContactRepository } from '#/storage/repositories';
import { Button, OverlayPanel, UnseenHeading } from '#/ui/kit';

interface ParticipantMenuOverlayProps {
  address: string;
  /** The destination tag. */
  tag?: number | string;
  /**
   * Passed straight to the account element. The three actions are the same for senders and
   * receivers.
   */
  isSender?: boolean;
  onClose?: () => void;
}

/**
 * Each action first closes the panel and does its work in the callback given to `close`, so that
 * the next screen or dialog isn't started from the button press itself. The actions depend on
 * `panel` being attached: without it, the optional call does nothing and the callback is dropped.
 */
export class ParticipantMenuOverlay extends Component<ParticipantMenuOverlayProps> {
  static screenName = AppScreens.Overlay.ParticipantMenu;
  static options: Options = { statusBar: { visible: true, style: 'light' } };

  private readonly panel = createRef<OverlayPanel>();
  /** The address book stores tags as text. */
  private readonly tag = String(this.props.tag ?? '');
  /**
   * Looked up once, when the overlay is created, by address and tag together: the same address
   * with another tag is a different lookup. It must stay below `tag`, because class fields are set
   * in the order they are written. It decides both whether the add button is shown and how tall
   * the panel is.
   */
  private readonly isContact = ContactRepository.exist(this.props.address, this.tag);
  /**
   * Stays undefined until the account element reports a name. It is a plain field and not state,
   * because nothing drawn here depends on it.
   */
  private participantName?: string;

  private addToContacts = (): void => {
    const { address } = this.props;
    this.panel.current?.close(async () => {
      // The form would open below the modals, so they are closed first.
      if (!(await Arrivals.makeRoomAbove(AppScreens.Settings.AddressBook.Add))) return;
      // The name is read at this late point, so one that arrived while the panel was closing still
      // counts. The form gets undefined if none came.
      const contact = { address, tag: this.tag, name: this.participantName };
      Navigator.push(AppScreens.Settings.AddressBook.Add, contact);
    });
  };

  private share = (): void => {
    this.panel.current?.close(() => shareAddress(this.props.address));
  };

  private openInExplorer = (): void => {
    // The link is built before the panel closes, so the callback needs only this value.
    const link = GetAccountLink(this.props.address);
    this.panel.current?.close(() => void openAddress(link));
  };

  /**
   * A known contact gets two buttons and the base height. Otherwise the add button comes first and
   * the panel grows by 60 scaled units to make room for it.
   */
  override render() {
    const { address, tag, isSender, onClose } = this.props;
    return (
      <OverlayPanel
        extraBottomInset
        height={AppSizes.moderateScale(275) + (this.isContact ? 0 : AppSizes.scale(60))}
        id={ParticipantMenuOverlay.screenName}
        onClose={onClose}
        ref={this.panel}
        testID="participant-menu-overlay"
      >
        <UnseenHeading>{Localize.t('global.moreOptions')}</UnseenHeading>
        <AccountElement
          address={address}
          isSender={isSender}
          onInfoUpdate={({ name }) => {
            this.participantName = name;
          }}
          tag={tag}
          visibleElements={{ avatar: true }}
        />
        <View style={[AppStyles.gapExtraSml, AppStyles.paddingTopSml]}>
          {this.isContact ? null : (
            <Button icon="IconPlus" label={Localize.t('send.addToContacts')} onPress={this.addToContacts} />
          )}
          <Button icon="IconShare" label={Localize.t('events.shareAccount')} onPress={this.share} secondary />
          <Button icon="IconLink" label={Localize.t('events.openInExplorer')} onPress={this.openInExplorer} secondary />
        </View>
      </OverlayPanel>
    );
  }
}
