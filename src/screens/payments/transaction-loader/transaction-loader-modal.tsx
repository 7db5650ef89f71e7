/**
 * Loads a transaction by its hash and opens its details. If it is on another network, people can switch to that first.
 */
import { View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { NetworkType } from '#/base/enums';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { needed } from '#/base/within';
import { TransactionFactory } from '#/ledger/model/factory';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { errorOf } from '#/ledger/network/reply';
import { afterInteractions } from '#/platform/interactions';
import { LoadFailure } from '#/screens/components/load-failure';
import type { Account } from '#/storage/models/account';
import type { Network } from '#/storage/models/network';
import { CoreRepository } from '#/storage/repositories';
import { BackgroundShapes, Button, Footer, Icon, InfoMessage, LoadingIndicator, UnseenHeading } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';

interface TransactionLoaderModalProps {
  hash: string;
  /** The account from whose side the transaction is shown. */
  account: Account;
  /** The network of the transaction. Without it, the current network is used. */
  network?: Network;
  /** `true` when the user has opened the transaction, and not a page. `account` then becomes the selected one. */
  makesDefault?: boolean;
}

/**
 * `load` moves between these phases, and `render` draws one of them at a time. There is none for
 * success, because the screen then closes and the details open.
 */
type Phase = 'loading' | 'other-network' | 'failed';

/** Milliseconds before the first request, because others may know of a transaction earlier than the node. */
const PAUSE_MS = 1000;

const logger = LoggerService.createLogger('TransactionLoader');

/**
 * Waits for the opening to finish, then runs `load`, which compares the networks, pauses and lets
 * `show` fetch the transaction. Retrying and switching the network both lead back to `load`, so
 * these checks and the pause apply to them too.
 */
export class TransactionLoaderModal extends Closable<TransactionLoaderModalProps, { phase: Phase }> {
  static screenName = AppScreens.Modal.TransactionLoader;

  override state: { phase: Phase } = { phase: 'loading' };
  /**
   * Set as soon as the screen closes. The code reads it after its waits, because a pending request
   * goes on without the screen.
   */
  private isGone = false;

  override componentDidMount(): void {
    this.untilClosed(
      afterInteractions(() => void this.load()),
      () => {
        this.isGone = true;
      },
    );
  }

  /**
   * Without a `network` prop this follows the current network, so the phase 'other-network' can't
   * occur.
   */
  private get network(): Network {
    return this.props.network ?? NetworkService.getNetwork();
  }

  private readonly load = async (): Promise<void> => {
    const { hash } = this.props;
    if (this.network.key !== NetworkService.getNetwork().key) {
      this.setState({ phase: 'other-network' });
      return;
    }
    // Needed for a retry or a switch, where the phase is still 'failed' or 'other-network'.
    this.setState({ phase: 'loading' });
    await new Promise((resolve) => setTimeout(resolve, PAUSE_MS));
    // People may have cancelled during the pause. Then no request is sent.
    if (this.isGone) return;
    try {
      // A late answer still opens the details.
      await needed(this.show(hash));
    } catch (failure) {
      logger.warn(`The transaction ${hash} could not be loaded`, failure);
      // The failure is logged even after closing, but the phase changes only while the screen is
      // there.
      if (!this.isGone) this.setState({ phase: 'failed' });
    }
  };

  private async show(hash: string): Promise<void> {
    // Takes the fields around the transaction out of the answer, so that `tx` holds the rest for
    // the factory. `errorOf` gets `id` and `__networkId` back, because it looks at the answer and
    // not at the transaction.
    const { id, __networkId, meta, validated, ...tx } = await LedgerService.getTransaction(hash);
    const failure = errorOf({ id, __networkId, ...tx });
    if (failure) throw new Error(`The node answered "${failure}".`);
    // A missing `validated` fails as well, so a transaction that could still change its result
    // isn't shown.
    if (validated !== true) throw new Error('No validated ledger has the transaction yet.');
    const item = TransactionFactory.fromLedger({ tx, meta });
    // Has to come before the settings are saved. Otherwise a screen that people have closed could
    // still change their selected account and open the details.
    if (this.isGone) return;
    const { account, makesDefault } = this.props;
    // Without a default account the comparison gives `false`, so `account` is saved when
    // `makesDefault` is set. If it is the default already, nothing is written.
    const isDefault = CoreRepository.getDefaultAccount()?.address === account.address;
    if (makesDefault && !isDefault) CoreRepository.saveSettings({ account });
    // Both dismissals are awaited before the details open, so that this screen doesn't stay on top
    // of them and the same modal isn't shown while its older one is still closing.
    await Navigator.dismissModal(TransactionLoaderModal.screenName);
    // The details of another transaction may be open below this screen.
    await Navigator.dismissModal(AppScreens.Transaction.Details);
    await Navigator.showModal(AppScreens.Transaction.Details, { item, account });
  }

  private readonly switchNetwork = async (): Promise<void> => {
    await NetworkService.switchNetwork(this.network);
    // `load` compares the networks again. It goes on to the request only if the switch has made
    // them equal.
    await this.load();
  };

  private readonly close = (): void => {
    // Set here and not left to the unmounting, because an answer could arrive while the screen is
    // still closing.
    this.isGone = true;
    void Navigator.dismissModal(TransactionLoaderModal.screenName);
  };

  override render() {
    const { phase } = this.state;
    return (
      <BackgroundShapes testID="transaction-loader-modal">
        <UnseenHeading>{Localize.t('events.transactionDetails')}</UnseenHeading>
        <View style={styles.content}>
          {phase === 'loading' ? <Loading /> : null}
          {phase === 'other-network' ? <OtherNetwork network={this.network} onSwitch={this.switchNetwork} /> : null}
          {phase === 'failed' ? (
            <>
              <Icon name="IconAlertTriangle" size={80} style={AppStyles.imgColorOrange} />
              <LoadFailure label={Localize.t('events.unableToLoadTheTransaction')} onRetry={this.load} type="neutral" />
            </>
          ) : null}
        </View>
        <Footer safeArea>
          <Button
            label={Localize.t(phase === 'loading' ? 'global.cancel' : 'global.close')}
            light
            onPress={this.close}
            testID="close-button"
          />
        </Footer>
      </BackgroundShapes>
    );
  }
}

function Loading() {
  const label = `${Localize.t('events.fetchingTransactionFromNetwork')}\n${Localize.t('global.pleaseWait')}`;
  return (
    <>
      <LoadingIndicator size="large" />
      <InfoMessage label={label} type="neutral" />
    </>
  );
}

/** Only developers can switch to a test network. All others can only close the screen. */
function OtherNetwork({ network, onSwitch }: { network: Network; onSwitch: () => void }) {
  // The main network is open to everybody. With a test network and `developerMode` off, the label
  // and the handler of the button are both left out, and the text leaves out the warning about the
  // switch.
  const mayGo = network.type === NetworkType.Main || CoreRepository.getSettings().developerMode;
  const to = `"${network.name}"`;
  const from = `"${NetworkService.getNetwork().name}"`;
  const text = Localize.t('events.transactionDetailsDifferentNetworkError', { network: to });
  const warning = Localize.t('settings.networkChangeAccountDetailsWarning', { from, to });
  return (
    <>
      <Icon name="IconInfo" size={80} style={AppStyles.imgColorOrange} />
      <InfoMessage
        actionButtonIcon="IconSwitchAccount"
        actionButtonLabel={mayGo ? Localize.t('global.switchNetwork') : undefined}
        label={mayGo ? `${text}\n\n${warning}` : text}
        onActionButtonPress={mayGo ? onSwitch : undefined}
        type="neutral"
      />
    </>
  );
}

const styles = StyleService.create({
  content: { flex: 1, alignItems: 'center', justifyContent: 'center', gap: 20, padding: AppSizes.paddingSml },
});
