/**
 * The card with everything that people can do with one token: send, exchange, swap or remove it, mark it as a
 * favourite, and repair its trust line.
 */
import { createRef } from 'react';
import { Text, View } from 'react-native';
import { confirm } from '#/app/dialogs/questions';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { listen } from '#/base/listen';
import { Localize } from '#/base/localize';
import { Truncate } from '#/base/strings';
import { NetworkService } from '#/ledger/network/network-service';
import { afterInteractions } from '#/platform/interactions';
import { Navigation, type Options } from '#/platform/navigation';
import { isInFront } from '#/platform/navigation/state';
import { followAccounts } from '#/screens/components/use-accounts';
import { openReview } from '#/services/payload/open-review';
import { Payload } from '#/services/payload/payload';
import { canSend } from '#/services/payments/available-amount';
import type { Account } from '#/storage/models/account';
import type { TokenId } from '#/storage/models/currency';
import { type TrustLine, tokenOfLine } from '#/storage/models/trust-line';
import { CurrencyRepository, TrustLineRepository } from '#/storage/repositories';
import { Button, Icon, InfoMessage, OverlayCard, RaisedButton, TouchableDebounce } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { OnTint } from '#/ui/kit/on-tint';
import { canExchange, faultOf } from './line-state';
import { findStep, followRemovable, removeTrustLine } from './remove-trust-line';
import { explainFault, repairOf } from './repair-line';
import { styles } from './styles';
import { openIssuersKiplet, openTokenSwap } from './token-kiplets';
import { TokenSummary } from './token-summary';

interface TokenSettingsOverlayProps {
  token: TrustLine;
  account: Account;
}

/**
 * The two flags for work in progress drive the loading signs of their buttons. `isFavorite` is a
 * copy of the stored value, so that the star can change at once.
 */
interface State {
  isFavorite: boolean;
  /** `false` until it is known that the token can be removed. */
  canRemove: boolean;
  isRemoving: boolean;
  isRepairing: boolean;
}

/**
 * Most actions close the card before they open something else, through `leaveFor` or by passing
 * `dismiss` on. Those that wait for an answer first also watch whether people have left the card
 * meanwhile, so that nothing opens over another screen.
 */
export class TokenSettingsOverlay extends Closable<TokenSettingsOverlayProps, State> {
  static screenName = AppScreens.Overlay.TokenSettings;
  static options: Options = { topBar: { visible: false } };

  override state: State = {
    isFavorite: this.props.token.favorite,
    canRemove: false,
    isRemoving: false,
    isRepairing: false,
  };
  private readonly card = createRef<OverlayCard>();

  override componentDidMount(): void {
    // Changes to the accounts and new details of a currency both end in `redraw`, because the card
    // draws from the stored line and not from a copy in its state.
    this.untilClosed(followAccounts(this.redraw), listen(CurrencyRepository, 'currencyDetailsUpdate', this.redraw));
    const { token, account } = this.props;
    // This may run twice: after five seconds with a guess from the stored balance, and again when
    // the ledger answers.
    const show = (canRemove: boolean) => this.setState({ canRemove });
    // For a line with an obligation nobody asks the ledger, so `canRemove` keeps its `false` and
    // the button stays disabled.
    if (!token.obligation) void followRemovable(account, this.id, token.balance, show);
  }

  /** Draws the card again after an update. The token may be deleted by then. */
  private readonly redraw = (): void => {
    if (this.props.token.isValid()) this.forceUpdate();
  };

  private get id(): TokenId {
    return tokenOfLine(this.props.token);
  }

  /** Closes the card, and resolves when it has disappeared. */
  private readonly dismiss = () =>
    new Promise<unknown>((resolve) => {
      // Without a mounted card there is nothing to wait for. `removeTrustLine` relies on this,
      // because it calls `leave` again for the second transaction, when the card has already gone.
      if (this.card.current) this.card.current.close(resolve);
      else resolve(undefined);
    });

  private readonly mark = (): void => {
    // The old value is read once, before anything changes, so the state and the storage get the
    // same new one: `false` becomes `true` in both.
    const { id, favorite } = this.props.token;
    this.setState({ isFavorite: !favorite });
    void TrustLineRepository.update({ id, favorite: !favorite });
  };

  private async leaveFor(open: () => unknown): Promise<void> {
    // The card must have disappeared before `open` runs, so that the next screen or review doesn't
    // compete with it.
    await this.dismiss();
    open();
  }

  /**
   * The exchange screen gets the same token and account as this card.
   */
  private readonly exchange = () => Navigator.push(AppScreens.Transaction.Exchange, this.props);

  private readonly repair = async (): Promise<void> => {
    const { token, account } = this.props;
    if (!(await explainFault(token))) return;
    // The watch starts before the wait for `repairOf`, which may have to look up the usual limit
    // of the token.
    const stay = Navigation.untilLeft(TokenSettingsOverlay.screenName);
    this.setState({ isRepairing: true });
    const request = await repairOf(token, account.address, this.id);
    this.setState({ isRepairing: false });
    // If people have left the card during the wait, the finished request is dropped and no review
    // opens.
    if (!stay.aborted) await this.leaveFor(() => openReview(Payload.build(request)));
  };

  private readonly remove = async (): Promise<void> => {
    // This question covers the removal as a whole. `removeTrustLine` asks another one if a small
    // rest has to be given up.
    const isSure = await confirm({
      title: Localize.t('global.warning'),
      message: Localize.t('account.removeTrustLineWarning'),
      proceed: Localize.t('global.doIt'),
      style: 'destructive',
    });
    if (!isSure) return;
    const stay = Navigation.untilLeft(TokenSettingsOverlay.screenName);
    this.setState({ isRemoving: true });
    const { account } = this.props;
    // An `undefined` step isn't handled here, because `removeTrustLine` tells people about it and
    // returns `false`.
    const step = await findStep(account, this.id);
    // People who closed the card while the ledger was asked get no review.
    if (!stay.aborted) {
      // `dismiss` serves as `leave`, so a removal that reaches its review also aborts `stay`. With
      // `false` and an aborted `stay`, the card comes back. With `false` before `leave`, as when
      // people keep the small rest, it is still open. `true` means that the token is gone, and
      // `undefined` that people are on another screen.
      const isRemoved = await removeTrustLine(account, this.id, step, this.dismiss);
      // The token is still there, but its card was closed for the first review.
      if (isRemoved === false && stay.aborted) afterInteractions(this.comeBack);
    }
    this.setState({ isRemoving: false });
  };

  /** Opens the card again for people who have changed their mind, unless they have gone to another screen. */
  private readonly comeBack = (): void => {
    // The line may have been deleted during the removal, and a card can't be drawn for it then.
    const isWanted = this.props.token.isValid() && isInFront(AppScreens.TabBar.Home);
    // The new card starts with a fresh state, so it asks again whether the token can be removed.
    if (isWanted) void Navigator.showOverlay(TokenSettingsOverlay.screenName, this.props);
  };

  override render() {
    const { token } = this.props;
    return (
      <OverlayCard
        darkness={0.8}
        id={TokenSettingsOverlay.screenName}
        ref={this.card}
        style={styles.card}
        testID="currency-settings-overlay"
      >
        <OnTint value={true}>
          <View style={styles.content}>
            {this.renderHeader()}
            <View style={styles.box}>
              <TokenSummary token={token} />
              {canSend(token) ? (
                <RaisedButton
                  containerStyle={styles.send}
                  icon="IconV2Send"
                  iconSize={18}
                  label={Localize.t('global.send')}
                  onPress={() => this.leaveFor(() => Navigator.push(AppScreens.Transaction.Payment, { token }))}
                  primary
                />
              ) : null}
            </View>
            {this.renderFault()}
            {this.renderExchanges()}
            {this.renderIssuersKiplet()}
            <Button
              icon="IconTrash"
              iconSize={18}
              iconStyle={styles.removeIcon}
              isDisabled={!this.state.canRemove}
              isLoading={this.state.isRemoving}
              label={Localize.t('asset.removeAsset')}
              loadingIndicatorStyle="dark"
              onPress={this.remove}
              roundedMini
              style={styles.remove}
              testID="line-remove-button"
              textStyle={styles.removeText}
            />
          </View>
        </OnTint>
      </OverlayCard>
    );
  }

  private renderHeader() {
    // The star, its label and the pressed state follow the state and not the stored line, so they
    // change together with the tap.
    const { isFavorite } = this.state;
    return (
      <View style={styles.header}>
        <TouchableDebounce
          aria-pressed={isFavorite}
          onPress={this.mark}
          style={styles.favorite}
          testID="favorite-button"
        >
          <Icon name="IconStarFull" size={20} style={isFavorite ? styles.starOn : styles.star} />
          <Text
            adjustsFontSizeToFit
            numberOfLines={1}
            style={[AppStyles.subtext, AppStyles.bold, styles.favoriteLabel]}
          >
            {Localize.t(isFavorite ? 'global.favorite' : 'global.addToFavorites')}
          </Text>
        </TouchableDebounce>
        <Button label={Localize.t('global.close')} light onPress={this.dismiss} roundedSmall />
      </View>
    );
  }

  private renderFault() {
    const { token } = this.props;
    // The fault is worked out at each drawing, so the message goes away once an update shows a
    // sound line.
    const fault = faultOf(token);
    if (!fault) return null;
    return (
      <InfoMessage
        actionButtonIcon="IconInfo"
        actionButtonLabel={Localize.t('asset.moreInfoAndFix')}
        isActionButtonLoading={this.state.isRepairing}
        label={Localize.t(
          fault === 'limit' ? 'asset.restrictingConfigurationDetected' : 'asset.dangerousConfigurationDetected',
        )}
        onActionButtonPress={this.repair}
        type="warning"
      />
    );
  }

  private renderExchanges() {
    const { token } = this.props;
    const { currency } = token;
    // One check governs both buttons. A token that can't be exchanged leaves them visible but
    // disabled, while a network without swaps hides the second one.
    const isDisabled = !canExchange(token);
    return (
      <>
        <RaisedButton
          icon="IconSwitchAccount"
          iconSize={17}
          isDisabled={isDisabled}
          label={Localize.t('global.exchange')}
          onPress={() => this.leaveFor(this.exchange)}
          small
        />
        {NetworkService.hasSwap() ? (
          <RaisedButton
            icon="IconV2Swap"
            iconSize={17}
            isDisabled={isDisabled}
            label={Localize.t('global.swap3p')}
            // The network may have stopped offering swaps since the button was drawn.
            onPress={() =>
              this.leaveFor(() => (currency && NetworkService.hasSwap() ? openTokenSwap(currency) : this.exchange()))
            }
            small
          />
        ) : null}
      </>
    );
  }

  private renderIssuersKiplet() {
    const { token } = this.props;
    const { currency } = token;
    // A faulty line has to be repaired before the issuer's buttons appear. The check also narrows
    // `currency`, so the handlers below can use it without testing it again.
    if (!currency?.kipletIdentifier || faultOf(token)) return null;
    // Both buttons share this look. The blue is looked up here because the object isn't made by
    // `StyleService.create`, which takes the `$` names.
    const look = {
      containerStyle: styles.white,
      iconStyle: { tintColor: StyleService.value('$blue') },
      textStyle: styles.onWhite,
      small: true,
    };
    // Short enough for the icon and the label to stand on one line.
    const name = Truncate(token.getFormattedCurrency(), 18);
    // The two buttons open the same Kiplet for the same currency, and differ in the action they
    // pass on.
    return (
      <>
        <RaisedButton
          {...look}
          icon="IconCoins"
          iconSize={22}
          label={`${Localize.t('global.add')} ${name}`}
          onPress={() => this.leaveFor(() => openIssuersKiplet(currency, 'DEPOSIT'))}
        />
        <RaisedButton
          {...look}
          icon="IconWallet"
          iconSize={22}
          label={`${Localize.t('global.withdraw')} ${name}`}
          onPress={() => this.leaveFor(() => openIssuersKiplet(currency, 'WITHDRAW'))}
        />
      </>
    );
  }
}
