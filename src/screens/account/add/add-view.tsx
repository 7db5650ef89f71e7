/**
 * The screen on which people add an account: a new one, an existing one, or one whose key is on a card.
 */
import { Text, View } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { confirm } from '#/app/dialogs/questions';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { type TangemCard, TangemSdk } from '#/base/card';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { AccountLib } from '#/ledger/account';
import { afterInteractions } from '#/platform/interactions';
import type { Options } from '#/platform/navigation';
import { Frame } from '#/screens/components/frame';
import { openCardSession, settleFailure } from '#/services/cards/card-session';
import { DefaultDerivationPaths, TangemHelpers } from '#/services/cards/tangem-helpers';
import { AccountRepository } from '#/storage/repositories';
import { Button, LoadingIndicator } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { styles } from './styles';

interface AccountAddProps {
  /** Starts to read a card as soon as the card reader is on. */
  DefaultTangem?: boolean;
  /** Resolves when the screen has stopped moving. A card dialog that opens earlier would be lost in the transition. */
  NavigationReadyPromise?: Promise<unknown>;
}

/**
 * Both reader flags start as `false`, so the card button stays hidden until the reader has told
 * its status. `NFCSupported` is only set by `readStatus`, while `NFCEnabled` also follows the
 * events of the reader.
 */
interface State {
  NFCSupported: boolean;
  NFCEnabled: boolean;
  /** `true` after a card was asked for once. From then on the screen shows the choices. */
  HasLaunchedTangem: boolean;
}

export class AccountAddView extends Closable<AccountAddProps & { componentId: string }, State> {
  static screenName = AppScreens.Account.Add;
  static options: Options = { bottomTabs: { visible: false } };

  override state: State = { NFCSupported: false, NFCEnabled: false, HasLaunchedTangem: false };
  private readonly logger = LoggerService.createLogger('AccountAdd');
  /**
   * Turns `true` at the first update that finds the reader on, not at the first render. It is a
   * plain field because a change of it needs no new render.
   */
  private hasRendered = false;
  /**
   * Ends the card session that was opened last. It starts as an empty function, so it can be
   * called before there is a session.
   */
  private closeSession = () => {};

  override componentDidMount(): void {
    const nfc = TangemSdk.addListener('NFCStateChange', this.onNFCStateChange);
    // The second function looks up `closeSession` only when it runs. Passing the field itself
    // would keep the empty function from the start, and a session opened later would stay open.
    this.untilClosed(
      () => nfc?.remove(),
      () => this.closeSession(),
    );
    afterInteractions(() => this.readStatus());
  }

  /**
   * Starts the automatic scan, at most once per screen. When `readStatus` reports `enabled: true`,
   * the new state leads here, and the scan waits for the promise. `hasRendered` is set before that
   * wait, so further updates in the meantime, such as the reader going off and on, don't start a
   * second scan.
   */
  override componentDidUpdate(): void {
    const { DefaultTangem, NavigationReadyPromise } = this.props;
    if (this.hasRendered || this.state.HasLaunchedTangem || !this.state.NFCEnabled) return;
    this.hasRendered = true;
    if (DefaultTangem) NavigationReadyPromise?.then(this.onAddTangemCardPress);
  }

  /**
   * A failure leaves both flags as they were and is only logged, because people can still generate
   * or import an account without a card.
   */
  private async readStatus(): Promise<void> {
    try {
      const { support, enabled } = await TangemSdk.getNFCStatus();
      this.setState({ NFCSupported: support, NFCEnabled: enabled });
    } catch (failure) {
      this.logger.warn('The card reader does not tell its status', failure);
    }
  }

  onNFCStateChange = ({ enabled }: { enabled: boolean }): void => this.setState({ NFCEnabled: enabled });

  goToGenerate = () => Navigator.push(AppScreens.Account.Generate);
  goToImport = () => Navigator.push(AppScreens.Account.Import);

  /**
   * Serves both the button and the automatic start. It is an arrow function because it is handed
   * over without its object, to `then` and to `onPress`.
   */
  onAddTangemCardPress = async (): Promise<void> => {
    if (this.state.NFCSupported) {
      // Ends the session of an earlier press first. Otherwise the next line would overwrite the
      // only function that can close it.
      this.closeSession();
      this.closeSession = openCardSession({
        attestationMode: 'offline',
        defaultDerivationPaths: DefaultDerivationPaths,
      });
      if (this.state.NFCEnabled) await this.scanTangemCard();
    } else Prompt(Localize.t('global.error'), Localize.t('account.tangemNFCNotSupportedDeviceAlert'));
    // Comes after the scan, so an automatic start shows the loading indicator until the scan has
    // ended, whether with a card, a refusal or a handled failure.
    this.setState({ HasLaunchedTangem: true });
  };

  /**
   * Leads a card from the scan to the import screen, with a new wallet in between if the card has
   * none. `step` records how far it came, so that the log names the part that failed: "scanning
   * tangem card", but "creating tangem wallet".
   */
  private async scanTangemCard(): Promise<void> {
    let step = 'scanning';
    try {
      const card = await TangemSdk.scanCard();
      // The steps below read `wallets.length`, so an answer without a list is turned into a
      // failure here.
      if (!Array.isArray(card?.wallets)) throw new Error('response is not contain card details or wallet details');
      step = 'creating';
      const complete = card.wallets.length > 0 ? card : await this.createTangemWallet(card);
      step = 'importing';
      // `complete` is `undefined` after people have declined a new wallet. Then the scan ends
      // without a message.
      if (complete) await this.validateAndImportCard(complete);
    } catch (failure) {
      // A failure that `settleFailure` reports as settled needs neither a log entry nor the
      // general message below.
      if (settleFailure(failure)) return;
      this.logger.error(`Unexpected error in ${step} tangem ${step === 'scanning' ? 'card' : 'wallet'}`, failure);
      Prompt(Localize.t('global.unexpectedErrorOccurred'), Localize.t('global.pleaseCheckSessionLogForMoreInfo'));
    }
  }

  /** Returns `undefined` when the user doesn't want a new wallet on the card. */
  private async createTangemWallet(card: TangemCard): Promise<TangemCard | undefined> {
    const isMeant = await confirm({
      title: Localize.t('global.notice'),
      message: Localize.t('account.tangemCardEmptyGenerateWalletAlert'),
      proceed: Localize.t('account.generateAccount'),
    });
    if (!isMeant) return undefined;
    const { cardId } = card;
    const curve = TangemHelpers.GetPreferCurve(card.supportedCurves);
    // Passes the `cardId` of the scanned card, so that the request names the card people have just
    // agreed to change.
    const { wallet } = await TangemSdk.createWallet({ cardId, curve });
    if (!wallet?.publicKey) throw new Error('No wallet present in createWallet response!');
    // Some cards don't tell the derived key of a new wallet until they are read again.
    if (TangemHelpers.GetHDWalletStatus(card) && !wallet.derivedKeys) return TangemSdk.scanCard({ cardId });
    // Puts the new wallet in place of the empty list from the scan. The caller gets the same shape
    // as from a card that already had a wallet, and no second scan is needed.
    return { ...card, wallets: [wallet] };
  }

  /**
   * Looks for the address among the stored accounts before the import opens, so that one key isn't
   * added twice. Errors thrown here reach the `catch` of `scanTangemCard`, with the step
   * "importing".
   */
  private async validateAndImportCard(tangemCard: TangemCard): Promise<void> {
    const address = AccountLib.utils.deriveAddress(TangemHelpers.GetWalletDerivedPublicKey(tangemCard));
    if (AccountRepository.findOne({ address })) {
      Prompt(Localize.t('global.error'), Localize.t('account.accountAlreadyExist', { address }));
      return;
    }
    await Navigator.push(AppScreens.Account.Import, { tangemCard });
  }

  override render() {
    // Only screens opened with `DefaultTangem` wait. Others show the choices from the first
    // render.
    const isWaiting = this.props.DefaultTangem && !this.state.HasLaunchedTangem;
    return (
      <Frame hasShapes testID="account-add-view" title={Localize.t('account.addAccount')}>
        {isWaiting ? (
          <View style={styles.waiting}>
            <LoadingIndicator size="large" />
          </View>
        ) : (
          this.renderChoices()
        )}
      </Frame>
    );
  }

  /**
   * The card button needs both flags, so it appears and disappears as the reader is switched on
   * and off while the screen is open.
   */
  private renderChoices() {
    const { NFCSupported, NFCEnabled } = this.state;
    return (
      <View style={styles.page}>
        <Text style={[AppStyles.p, styles.description]}>{Localize.t('account.addAccountDescription')}</Text>
        <Button
          icon="IconCreate"
          label={Localize.t('account.generateNewAccount')}
          onPress={this.goToGenerate}
          testID="account-generate-button"
        />
        <Button
          icon="IconImport"
          label={Localize.t('account.importExisting')}
          onPress={this.goToImport}
          secondary
          testID="account-import-button"
        />
        {NFCSupported && NFCEnabled && (
          <>
            <Text style={[AppStyles.subtext, AppStyles.bold, styles.or]}>
              {Localize.capitals(Localize.t('global.or'))}
            </Text>
            <Button
              contrast
              icon="IconTangem"
              label={Localize.t('account.addTangemCard')}
              onPress={this.onAddTangemCardPress}
              testID="tangem-import-button"
            />
          </>
        )}
      </View>
    );
  }
}
