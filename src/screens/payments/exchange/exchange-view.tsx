/**
 * The screen on which people exchange the network's own asset for a token, or back, at the price of the ledger's order
 * book.
 */
import { Text, View } from 'react-native';
import { Prompt, Toast } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { onReturn } from '#/app/state/on-return';
import { AppFonts, AppSizes, AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { listen } from '#/base/listen';
import { Localize, type TranslationKey } from '#/base/localize';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { NetworkService } from '#/ledger/network/network-service';
import { afterInteractions } from '#/platform/interactions';
import type { Form, Options } from '#/platform/navigation';
import { LoadFailure } from '#/screens/components/load-failure';
import { Page } from '#/screens/components/page';
import { StillForm } from '#/screens/components/standstill';
import { TokenAvatar } from '#/screens/components/token-avatar/token-avatar';
import { useAnnouncement, useSearchAnnouncement } from '#/screens/components/use-announcement';
import { onNetworkLeft } from '#/screens/components/use-network';
import { amountRoom, fittingSize } from '#/screens/payments/fitting-size';
import type { Quote } from '#/services/exchange/ledger-exchange';
import type { Errors } from '#/services/exchange/liquidity-check';
import { MarketDirection } from '#/services/exchange/quote';
import type { Account } from '#/storage/models/account';
import { type TrustLine, tokenOfLine } from '#/storage/models/trust-line';
import { AccountRepository, CurrencyRepository } from '#/storage/repositories';
import {
  AmountInput,
  AmountRefusal,
  AmountText,
  AmountValueType,
  Button,
  Card,
  HorizontalLine,
  InfoMessage,
  LoadingIndicator,
} from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { focusRing } from '#/ui/kit/focus-ring';
import { ExchangeSession } from './exchange-session';

interface ExchangeViewProps {
  account: Account;
  token: TrustLine;
}

/**
 * The `Record` type demands a text for each kind of error, so a new kind doesn't compile until it
 * has one here.
 */
const reasons: Record<Errors, TranslationKey> = {
  REQUESTED_LIQUIDITY_NOT_AVAILABLE: 'exchange.requestedLiquidityNotAvailable',
  REVERSE_LIQUIDITY_NOT_AVAILABLE: 'exchange.reverseLiquidityNotAvailable',
  MAX_SPREAD_EXCEEDED: 'exchange.maxSpreadExceeded',
  MAX_SLIPPAGE_EXCEEDED: 'exchange.maxSlippageExceeded',
  MAX_REVERSE_SLIPPAGE_EXCEEDED: 'exchange.maxReverseSlippageExceeded',
};

/**
 * Holds only what concerns the look of the form. Amount, side and quote belong to the session, so
 * that there is a single source for the screen and the offer.
 */
interface State {
  refusal?: string;
  isTyping: boolean;
}

/**
 * Draws what the session holds and passes input back to it. Nothing is copied into the component's
 * state: the session reports a change, `forceUpdate` runs, and `render` reads the session again. A
 * new value in the session therefore needs a call of its `changed` to become visible.
 */
export class ExchangeView extends Closable<ExchangeViewProps, State> implements Form {
  static screenName = AppScreens.Transaction.Exchange;
  static options: Options = { bottomTabs: { visible: false } };

  override state: State = { isTyping: false };
  /**
   * Created once per screen, from the props at that time. Later props don't reach the session.
   */
  private readonly session = new ExchangeSession(this.props.account, tokenOfLine(this.props.token));

  /**
   * Depends on the amount alone. Switching sides empties the amount, so the form counts as
   * untouched again after that.
   */
  get isUntouched(): boolean {
    return this.session.amount === '';
  }

  override componentDidMount(): void {
    const { session } = this;
    // Everything here ends with the screen. The last entry is itself a cleanup: it closes the
    // session, which stops the typing timer and makes quotes that are still on their way obsolete.
    // `refresh` does nothing while a price is loading, so a return to the app or a new connection
    // can't disturb the first request.
    this.untilClosed(
      session.subscribe(() => this.forceUpdate()),
      onReturn(() => void session.refresh()),
      listen(NetworkService, 'connect', () => void session.refresh()),
      onNetworkLeft(({ name: network }) => {
        Toast(Localize.t('payload.pleaseSwitchToNetworkAndTryAgain', { network }));
        void Navigator.remove(this);
      }),
      afterInteractions(() => {
        // Until this runs, the screen shows the stored amount and the loading indicator, because
        // the session starts with `isLoading` set. The two requests are independent, so a slow
        // balance doesn't hold up the price.
        void session.updateAvailable();
        // Also needed with an empty amount: it is the first request for a quote, and without it
        // the indicator would stay until people type or switch sides.
        session.update(0);
      }),
      listen(AccountRepository, 'accountUpdate', session.onAccountUpdate),
      listen(CurrencyRepository, 'currencyDetailsUpdate', () => this.forceUpdate()),
      () => session.close(),
    );
  }

  /**
   * A call without a text removes the refusal. As a field it remains the same function in every
   * render.
   */
  private readonly setRefusal = (refusal?: string): void => this.setState({ refusal });

  /**
   * The callback runs only if a transaction came back from the review and its result is known. If
   * people decline a question, or the result is still unconfirmed, no prompt appears and the form
   * stays open. After a success as well as a failure, the button of the prompt leaves the screen.
   */
  private readonly exchange = () =>
    this.session.exchange((title, message) =>
      Prompt(title, message, [{ text: Localize.t('global.back'), onPress: () => void Navigator.remove(this) }]),
    );

  /**
   * Describes one half of the exchange, and `render` calls it once for each half with opposite
   * flags. The native asset has no issuer, and `render` leaves the issuer out where it is
   * `undefined`.
   */
  private side(isNative: boolean) {
    const { token } = this.props;
    const native = NetworkService.getNativeAsset();
    return {
      picture: <TokenAvatar border size={37} token={isNative ? 'Native' : token} />,
      name: isNative ? native : token.getFormattedCurrency(),
      issuer: isNative ? undefined : token.getFormattedIssuer(),
    };
  }

  override render() {
    // The old quote stays while a new one is loading, so the button remains in place but is
    // disabled, and the old outcome is dimmed. Switching sides removes the quote, and the button
    // with it. If loading has ended without a quote, the request has failed, and the retry appears
    // instead of the terms.
    const { direction, amount, available, quote, isLoading, canExchange, standstill } = this.session;
    const isSale = direction === MarketDirection.SELL;
    // In a sale people pay the native asset and receive the token. In the other direction the same
    // two descriptions change places.
    const [paid, received] = [this.side(isSale), this.side(!isSale)];
    return (
      <Page
        footer={
          quote && quote.errors.length === 0 ? (
            <Button
              isDisabled={!canExchange}
              isLoading={standstill.isOn}
              label={Localize.t('global.exchange')}
              onPress={this.exchange}
              testID="exchange-button"
            />
          ) : null
        }
        testID="exchange-screen"
        title={Localize.t('global.exchange')}
      >
        <StillForm standstill={standstill}>
          <Card style={[styles.card, this.state.isTyping && styles.typing]}>
            <View style={styles.heading}>
              {paid.picture}
              <View style={AppStyles.flex1}>
                {/* A screen reader says this after people have switched sides. */}
                <Text aria-live="polite" numberOfLines={2} style={AppStyles.pbold}>
                  {paid.issuer ? `${paid.name} – ${paid.issuer}` : paid.name}
                </Text>
                <Spendable amount={available} />
              </View>
              <Button
                icon="IconArrowDown"
                iconSize={15}
                label={Localize.t('global.all')}
                light
                onPress={() => void this.session.takeAll()}
                roundedMini
                testID="all-button"
              />
            </View>
            <View
              onBlur={() => this.setState({ isTyping: false })}
              onFocus={() => this.setState({ isTyping: true })}
              style={styles.amountRow}
            >
              <Text style={[styles.amount, styles.paid, styles.sign]}>-</Text>
              <AmountInput
                accessibilityLabel={`${Localize.t('global.amount')}: ${paid.name}`}
                // What people have typed for one asset isn't meant for the other.
                key={direction}
                onChange={(text) => this.session.setAmount(text)}
                onRefusal={this.setRefusal}
                style={(shown) => [styles.amount, styles.paid, styles.input, sizeOf(shown)]}
                testID="amount-input"
                value={amount}
                valueType={isSale ? AmountValueType.Native : AmountValueType.IOU}
              />
            </View>
            <AmountRefusal reason={this.state.refusal} />
          </Card>
          <View style={styles.switch}>
            <HorizontalLine height={1} style={AppStyles.flex1} />
            <Button
              icon="IconCornerRightUp"
              label={Localize.t('global.switch')}
              light
              onPress={() => this.session.switchDirection()}
              roundedSmall
              testID="switch-button"
            />
            <HorizontalLine height={1} style={AppStyles.flex1} />
          </View>
          <Card style={styles.card}>
            <View style={styles.heading}>
              {received.picture}
              <View style={AppStyles.flex1}>
                <Text numberOfLines={1} style={AppStyles.pbold}>
                  {received.name}
                </Text>
                {received.issuer ? (
                  <Text numberOfLines={1} style={[AppStyles.subtext, AppStyles.colorGrey]}>
                    {received.issuer}
                  </Text>
                ) : null}
              </View>
            </View>
            <View style={[styles.amountRow, isLoading && styles.old]}>
              <AmountText
                prefix={<Text style={[styles.amount, AppStyles.colorGreen]}>~</Text>}
                style={[styles.amount, AppStyles.colorGreen]}
                testID="expected-outcome"
                value={quote?.expected ?? '0'}
              />
            </View>
          </Card>
          {isLoading ? (
            <LoadingIndicator size="large" style={styles.waiting} />
          ) : quote ? (
            <Terms currency={this.session.receivedCurrency} quote={quote} token={this.session.token.currency} />
          ) : (
            <View style={styles.reasons}>
              <LoadFailure
                label={Localize.t('payload.unableToCheckAssetConversion')}
                onRetry={() => this.session.update(0)}
              />
            </View>
          )}
        </StillForm>
      </Page>
    );
  }
}

/**
 * Continues on the next line if it is too long, so that no digit is cut off. It is a single text, so that languages
 * with another writing direction order it correctly.
 */
const Spendable = ({ amount }: { amount: string }) => (
  <Text style={[AppStyles.subtext, AppStyles.colorGrey]}>
    {`${Localize.t('global.spendable')}: ${Localize.formatNumber(amount)}`}
  </Text>
);

/**
 * Shows either why the market refuses the exchange or its rate and minimum, never both. `token` is
 * the token of the session in both directions, while `currency` is what people receive and changes
 * with the side.
 */
function Terms({ quote, token, currency }: { quote: Quote; token: string; currency: string }) {
  const refusals = quote.errors.map((error) => Localize.t(reasons[error]));
  // Both announcements come before the early return below, because React needs the same hooks in
  // the same order in every render. Without refusals the text is empty.
  useAnnouncement(refusals.join(' '));
  const received = `${Localize.formatNumber(quote.expected)} ${NormalizeCurrencyCode(currency)}`;
  // An outcome of zero isn't worth announcing, and a refused quote is already announced by its
  // reasons.
  const isAsked = Number(quote.expected) > 0 && refusals.length === 0;
  useSearchAnnouncement(isAsked ? `${Localize.t('global.inExchangeForReceive')} ${received}` : undefined, quote.amount);
  if (refusals.length > 0) {
    return (
      <View style={styles.reasons}>
        <InfoMessage label={refusals.map((refusal) => `* ${refusal}`).join('\n')} type="error" />
        <InfoMessage label={Localize.t('exchange.exchangeByThirdPartyMessage')} type="info" />
      </View>
    );
  }
  // The rate is always given as token per native asset, for example USD/XRP, whichever of them
  // people pay. The session's message about a changed price uses the same order, so that the two
  // figures can be compared.
  const unit = `${NormalizeCurrencyCode(token)}/${NetworkService.getNativeAsset()}`;
  // The minimum is the least that people accept by agreeing. The last price check before the
  // review may raise it in the offer, but never lowers it.
  return (
    <Card isOutlined style={styles.terms}>
      <View style={styles.term}>
        <Text style={[AppStyles.subtext, styles.termName]}>{Localize.t('exchange.exchangeRate')}</Text>
        <AmountText currency={unit} style={styles.figure} testID="exchange-rate" value={quote.rate} />
      </View>
      <HorizontalLine height={1} />
      <View style={styles.term}>
        <Text style={[AppStyles.subtext, styles.termName]}>{Localize.t('exchange.minimumReceived')}</Text>
        <AmountText
          currency={NormalizeCurrencyCode(currency)}
          style={styles.figure}
          testID="minimum-outcome"
          value={quote.minimum}
        />
      </View>
    </Card>
  );
}

/**
 * Has to come before `styles`, which reads these values while the module loads. `sizeOf` reads
 * them only when the screen is drawn.
 */
const { base, h1, subtext } = AppFonts;

/**
 * Returns a font size with which the whole amount fits beside the minus sign. The width has room for a part of another
 * letter, so that the cursor stays visible.
 */
function sizeOf(amount: string) {
  // The bar stands for one more letter, so the size is already small enough for the cursor. A
  // letter of this font is reckoned as half the font size, so `h1.size / 2` is the room for the
  // minus sign at its full size.
  const fontSize = fittingSize(`${amount}|`, h1.size, amountRoom - h1.size / 2);
  // At a font size of 40 a letter takes 20, so "12.5" gets (4 + 0.4) * 20 = 88. An empty field
  // counts as one letter and gets 28, so it doesn't collapse and people can still tap it.
  return { fontSize, width: (Math.max(amount.length, 1) + 0.4) * (fontSize / 2) };
}

/**
 * The 0.4 in `sign` is the free part of a letter from `sizeOf`, so both have to change together.
 * `input` has no outline of its own, because `typing` marks the focus on the card. It may also
 * become narrower than its calculated width, so that it doesn't push the minus sign out of the
 * row.
 */
const styles = StyleService.create({
  card: { gap: 15 },
  /** The ring is around the whole card. Around the field alone it would cut the minus sign. */
  typing: focusRing,
  heading: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  amountRow: { flexDirection: 'row', alignItems: 'center', justifyContent: 'flex-end' },
  amount: { fontFamily: base.familyMonoBold, fontSize: h1.size },
  paid: { color: '$red' },
  /** Moves the sign to the first digit, because the field keeps a part of a letter free before it. */
  sign: { marginRight: -0.4 * (h1.size / 2) },
  input: { flexShrink: 1, minWidth: 0, padding: 0, textAlign: 'right', outlineWidth: 0 },
  old: { opacity: 0.5 },
  switch: { flexDirection: 'row', alignItems: 'center', gap: 15, marginVertical: 10 },
  waiting: { marginTop: AppSizes.paddingSml },
  reasons: { gap: 10, marginTop: AppSizes.paddingSml },
  terms: { gap: 15, marginTop: AppSizes.paddingSml },
  term: { flexDirection: 'row', alignItems: 'center', justifyContent: 'space-between', gap: 10 },
  /** Continues on the next line before the amount beside it becomes smaller. */
  termName: { flex: 1 },
  figure: { fontFamily: base.familyMonoBold, fontSize: subtext.size, color: '$textPrimary' },
});
