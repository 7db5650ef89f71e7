/**
 * The details of an event: its type, its amounts, who took part, and what people can do with it now.
 */

import { SafeAreaView, ScrollView, Share } from 'react-native';
import { ActionSheet } from '#/app/dialogs';
import { openAddress } from '#/app/dialogs/open-address';
import { Navigator } from '#/app/navigation/navigator';
import { ComponentTypes } from '#/app/navigation/opening';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { listen } from '#/base/listen';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { BaseLedgerObject } from '#/ledger/model/objects/ledger-object';
import { BaseTransaction } from '#/ledger/model/transaction';
import { GetTransactionLink } from '#/ledger/network/explorer-links';
import { afterInteractions } from '#/platform/interactions';
import type { Options } from '#/platform/navigation';
import { followAccounts } from '#/screens/components/use-accounts';
import { onNetworkLeft } from '#/screens/components/use-network';
import { followSettings } from '#/screens/components/use-setting';
import { type LedgerEvent, viewEvent } from '#/screens/events/view-event';
import { BackendPresence } from '#/services/backend-presence';
import { BackendService } from '#/services/backend-service';
import type { Account } from '#/storage/models/account';
import { CoreRepository } from '#/storage/repositories';
import { Header } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { AdvisoryAlertWidget } from './advisory-alert-widget';
import { styles } from './styles';
import { usePresentItem } from './use-present-item';
import type { WidgetProps } from './widget-props';
import { widgets } from './widgets';

interface TransactionDetailsProps {
  item: LedgerEvent;
  /** The account from whose point of view the event is described. */
  account: Account;
  componentType?: ComponentTypes;
  /** Changes with the theme, the language and the address book. */
  timestamp?: number;
}

const logger = LoggerService.createLogger('TransactionDetails');

const selectedAddress = () => CoreRepository.getDefaultAccount()?.address;

export class TransactionDetailsView extends Closable<TransactionDetailsProps, { advisory?: string }> {
  static screenName = AppScreens.Transaction.Details;
  static options: Options = { bottomTabs: { visible: false } };

  override state: { advisory?: string } = {};
  /** Stored separately, because the account may be removed while its event is shown. */
  private readonly address = this.props.account.address;
  /** The account that was selected at the start. Others can't do anything with the event, so they get no buttons. */
  private readonly openedFor = selectedAddress();

  override componentDidMount(): void {
    // The amounts, the fee and the links of an event belong to its network.
    const redraw = () => this.forceUpdate();
    this.untilClosed(
      followSettings(['account'], redraw),
      followAccounts(redraw),
      onNetworkLeft(this.leave),
      afterInteractions(this.checkAdvisory),
      listen(BackendPresence, 'back', this.checkAdvisory),
    );
  }

  private readonly checkAdvisory = async (): Promise<void> => {
    const { Account: sender }: LedgerEvent & { Account?: string } = this.props.item;
    if (!sender || sender === this.address) return;
    try {
      const { danger } = await BackendService.getAccountAdvisory(sender);
      if (danger) this.setState({ advisory: danger });
    } catch (failure) {
      logger.error('checkAdvisory', failure);
    }
  };

  private readonly leave = (): void => void Navigator.remove(this);

  private get isModal(): boolean {
    return this.props.componentType === ComponentTypes.Modal;
  }

  private getItemLink(): string | undefined {
    const { item } = this.props;
    const id = item instanceof BaseTransaction ? (item.CTID ?? item.hash) : item.PreviousTxnID;
    return id && GetTransactionLink(id);
  }

  private readonly showMenu = (): void => {
    const link = this.getItemLink();
    if (!link) return;
    const actions = [
      // It rejects if people close the sheet. That is no error.
      () => Share.share({ title: Localize.t('events.shareTransactionId'), message: link }).catch(() => {}),
      () => openAddress(link),
    ];
    const options = [Localize.t('global.share'), Localize.t('global.openInBrowser')];
    ActionSheet({ options }, (index) => void actions[index]?.());
  };

  override render() {
    const { item, account, timestamp } = this.props;
    const isThere = account.isValid();
    const isCurrent = isThere && selectedAddress() === this.openedFor;
    return (
      <SafeAreaView style={styles.page} testID="transaction-details-view">
        <Header
          centerComponent={{ text: Localize.t('events.transactionDetails') }}
          leftComponent={{ icon: 'IconChevronLeft', onPress: this.leave }}
          rightComponent={this.getItemLink() ? { icon: 'IconMoreHorizontal', onPress: this.showMenu } : undefined}
        />
        <Contents
          account={isThere ? account : undefined}
          address={this.address}
          advisory={this.state.advisory}
          isCurrent={isCurrent}
          isModal={this.isModal}
          item={item}
          leave={this.leave}
          timestamp={timestamp}
        />
      </SafeAreaView>
    );
  }
}

interface ContentsProps extends Omit<WidgetProps, 'present' | 'view'> {
  timestamp?: number;
}

/** Follows the ledger, because an open object may be used, changed or removed while people look at it. */
function Contents({ item: opened, timestamp, ...others }: ContentsProps) {
  const isObject = opened instanceof BaseLedgerObject;
  // For anything else, only the buttons need it.
  const present = usePresentItem(opened, isObject || (others.isCurrent && !others.isModal));
  const item = isObject ? present.item : opened;
  const view = viewEvent(item, others.address);
  const props: WidgetProps = {
    ...others,
    item,
    present,
    // Nobody must keep a reserve for an object that is gone.
    view: isObject && present.isGone ? { ...view, outcome: 'gone', reserve: undefined } : view,
  };
  return (
    <>
      <AdvisoryAlertWidget {...props} />
      <ScrollView contentContainerStyle={[AppStyles.listContent, styles.content]} key={timestamp}>
        {Object.entries(widgets).map(([name, Widget]) => (
          <Widget key={name} {...props} />
        ))}
      </ScrollView>
    </>
  );
}
