/**
 * Lets people choose a token that the backend recommends, and opens a trust line to its issuer.
 */
import { createRef } from 'react';
import { Text, View } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { AppSizes, AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize, type TranslationKey } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { needed } from '#/base/within';
import { NetworkService } from '#/ledger/network/network-service';
import { setLimit, usualLimitOf } from '#/ledger/network/trust-line-changes';
import { afterInteractions } from '#/platform/interactions';
import { Navigation, type Options } from '#/platform/navigation';
import { LoadFailure } from '#/screens/components/load-failure';
import type { CuratedParty, CuratedToken } from '#/services/backend-replies';
import { BackendService } from '#/services/backend-service';
import { openReview } from '#/services/payload/open-review';
import { Payload } from '#/services/payload/payload';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import { Button, LoadingIndicator, OverlayPanel } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { Columns } from './columns';
import { styles } from './styles';

interface AddTokenOverlayProps {
  /** The account that gets the token. */
  account: Account;
}

interface State {
  /**
   * Starts as `true`, because a missing list without loading is drawn as a failure.
   */
  isLoading: boolean;
  /** `undefined` while the list loads, and when it can't be loaded. */
  parties?: CuratedParty[];
  /**
   * The same object as in `parties`, not a copy, since the columns find the chosen row by
   * identity.
   */
  party?: CuratedParty;
  /**
   * `undefined` if the chosen issuer has no tokens. The button for adding is disabled then.
   */
  token?: CuratedToken;
  /** `true` while the transaction is being prepared. */
  isPreparing: boolean;
}

const logger = LoggerService.createLogger('AddToken');

const tellError = (text: TranslationKey) => Prompt(Localize.t('global.error'), Localize.t(text));

export class AddTokenOverlay extends Closable<AddTokenOverlayProps, State> {
  static screenName = AppScreens.Overlay.AddToken;
  static options: Options = { statusBar: { style: 'light' }, topBar: { visible: false } };

  override state: State = { isLoading: true, isPreparing: false };
  private readonly panel = createRef<OverlayPanel>();

  override componentDidMount(): void {
    // `loadVettedTokens` is an arrow property, so it keeps its `this` when it is passed on here
    // and as the retry handler.
    this.untilClosed(afterInteractions(this.loadVettedTokens));
  }

  private readonly loadVettedTokens = async (): Promise<void> => {
    // Matters for a retry: it replaces the failure message with the indicator. On the first call
    // the value is already `true`.
    this.setState({ isLoading: true });
    // A late answer is still shown.
    const shown = BackendService.getCuratedIOUs({ promoted: true }).then(({ details }) => this.show(details));
    // The awaited promise includes `show`, so an error in there is logged too. As the failure ends
    // here, the next line runs in any case.
    await needed(shown).catch((failure) => logger.error('loadVettedTokens', failure));
    this.setState({ isLoading: false });
  };

  /**
   * Takes over the list only if its first issuer and that issuer's first token both have an id.
   * Otherwise, as with an empty or missing list, `parties` stays `undefined` and people see the
   * failure message with a retry.
   */
  private show(parties: CuratedParty[] = []): void {
    const [party] = parties;
    const [token] = party?.currencies ?? [];
    const isUsable = party?.id !== undefined && token?.id !== undefined;
    // The answer to an earlier request must not change what people have chosen since.
    if (isUsable && !this.state.parties) this.setState({ parties, party, token, isLoading: false });
  }

  /** Chooses a token. A transaction that is being prepared for another token is given up. */
  private readonly choose = (token?: CuratedToken): void => this.setState({ token, isPreparing: false });

  /**
   * Moves the choice to the issuer's first token as well, so that no token of the previous issuer
   * stays chosen.
   */
  private readonly chooseParty = (party: CuratedParty): void => {
    this.setState({ party });
    this.choose(party.currencies[0]);
  };

  /**
   * Checks the choice, waits for the limit, and then hands a transaction over for review. People
   * can choose another token or leave during the wait, so both are checked after it.
   */
  private readonly add = async (): Promise<void> => {
    const { account } = this.props;
    const { token } = this.state;
    const { issuer, currency } = token ?? {};
    // Covers a missing choice as well as a token without an issuer or a currency.
    if (!issuer || !currency) return tellError('asset.selectCurrency');
    if (AccountRepository.hasCurrency(account, { issuer, currency })) return tellError('asset.trustLineIsAlreadyExist');
    // Must be created before the wait, so that leaving the overlay in the meantime shows in
    // `stay.aborted`.
    const stay = Navigation.untilLeft(AddTokenOverlay.screenName);
    this.setState({ isPreparing: true });
    const limit = await usualLimitOf({ issuer, currency });
    // Another token was chosen during the wait. `choose` has already reset `isPreparing`, and a
    // newer call may have set it again for the new token, so this call must leave the state alone.
    if (token !== this.state.token) return;
    // Comes before the check of `stay`, so that the button doesn't remain in its loading state
    // when the method stops there.
    this.setState({ isPreparing: false });
    if (stay.aborted) return;
    const notice = Localize.t('asset.addingAssetReserveDescription', {
      ownerReserve: NetworkService.getNetworkReserve().OwnerReserve,
      nativeAsset: NetworkService.getNativeAsset(),
    });
    const payload = Payload.build(setLimit(account.address, { issuer, currency }, limit), notice);
    // Opening the review is left to the panel as a callback instead of being called here. Without
    // a mounted panel, neither the closing nor the review happens.
    this.panel.current?.close(() => openReview(payload));
  };

  override render() {
    const { token, isPreparing } = this.state;
    return (
      <OverlayPanel
        button={{ label: Localize.t('global.cancel') }}
        extraBottomInset
        height={AppSizes.heightPercentageToDP(90)}
        id={AddTokenOverlay.screenName}
        ref={this.panel}
        testID="add-asset-overlay"
        title={Localize.t('asset.addAsset')}
      >
        <Text numberOfLines={3} style={[AppStyles.p, styles.explanation]}>
          {Localize.t('asset.selectAnExchangeAndSelectAsset')}
        </Text>
        {this.renderTokens()}
        <View style={styles.footer}>
          <Button
            green
            isDisabled={!token}
            isLoading={isPreparing}
            label={Localize.t('asset.addAndSign')}
            numberOfLines={1}
            onPress={this.add}
            testID="add-and-sign-button"
          />
        </View>
      </OverlayPanel>
    );
  }

  private renderTokens() {
    const { isLoading, parties, party, token } = this.state;
    // Must be checked before `parties`, which is also missing during the first load.
    if (isLoading) {
      return (
        <View style={styles.middle}>
          <LoadingIndicator size="large" />
          <Text style={[AppStyles.subtext, AppStyles.textCenterAligned]}>{Localize.t('global.loading')}</Text>
        </View>
      );
    }
    if (!parties) {
      return (
        <View style={styles.middle}>
          <LoadFailure label={Localize.t('asset.unableToLoadListOfTokens')} onRetry={this.loadVettedTokens} />
        </View>
      );
    }
    return (
      <Columns
        onPartyPress={this.chooseParty}
        onTokenPress={this.choose}
        parties={parties}
        party={party}
        token={token}
      />
    );
  }
}
