/**
 * Shows what a transaction will cost. A press opens the list of network fees.
 */
import type { ContextType } from 'react';
import { type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { onReturn } from '#/app/state/on-return';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { listen } from '#/base/listen';
import { Localize } from '#/base/localize';
import { needed } from '#/base/within';
import { type FeeLevel, type FeeLevels, type FeeType, renewLevel } from '#/ledger/network/network-fee';
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';
import { afterInteractions } from '#/platform/interactions';
import { EditButton } from '#/screens/components/edit-button';
import { findHighFees } from '#/screens/components/fee-list/high-fee';
import { LoadFailure } from '#/screens/components/load-failure';
import { nativeAmount, nativeUnits } from '#/screens/components/native-amount';
import { StandstillContext } from '#/screens/components/standstill';
import type { ServiceFeeLevel } from '#/services/backend-replies';
import type { Payload } from '#/services/payload/payload';
import type { Account } from '#/storage/models/account';
import { InfoMessage } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { deeplyEqual } from '#/ui/kit/memo-themed';
import { FeeRow } from './fee-row';
import { LoadingFee } from './loading-fee';
import { fetchFees, fetchServiceFee, free, PAUSE, type ServiceOffer } from './offer';

interface FeePickerProps {
  /** The transaction as it will be signed. */
  txJson: object;
  /** The account that signs. */
  source?: Account;
  payload?: Payload;
  /** `false` if there is no service fee. The backend isn't asked then. */
  hasServiceFee?: boolean;
  /** Called after each new offer of the network and after each choice of the user. */
  onSelect?: (level: FeeLevel, serviceFee: ServiceFeeLevel) => void;
  containerStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
}

interface State {
  offer?: FeeLevels;
  level?: FeeLevel;
  service: ServiceOffer;
  hasFailed: boolean;
}

const withoutFee = (transaction: object) => ({ ...transaction, Fee: undefined });

export class FeePicker extends Closable<FeePickerProps, State> {
  static override contextType = StandstillContext;
  declare context: ContextType<typeof StandstillContext>;

  override state: State = { service: free, hasFailed: false };
  private pause?: ReturnType<typeof setTimeout>;
  /** The number of the last request. Answers to earlier ones are ignored. */
  private request = 0;

  override componentDidMount(): void {
    const end = () => {
      clearTimeout(this.pause);
      this.request += 1;
    };
    this.untilClosed(
      afterInteractions(this.load),
      onReturn(this.load),
      listen(NetworkService, 'feeRise', this.load),
      listen(NetworkService, 'connect', () => this.state.hasFailed && this.load()),
      end,
    );
  }

  override componentDidUpdate({ txJson, source }: FeePickerProps): void {
    // The caller writes each selected fee into the transaction. That isn't a reason to load the fees again.
    const isSameSigner = source?.address === this.props.source?.address;
    if (isSameSigner && deeplyEqual(withoutFee(txJson), withoutFee(this.props.txJson))) return;
    // An answer that still arrives is for the old transaction.
    this.request += 1;
    clearTimeout(this.pause);
    this.pause = setTimeout(this.load, isSameSigner ? PAUSE : 0);
  }

  private readonly load = (): void => {
    const { txJson, source, payload, hasServiceFee = true } = this.props;
    const { service: known } = this.state;
    this.setState({ hasFailed: false });
    const service = hasServiceFee ? fetchServiceFee({ txJson, source, payload, known }) : free;
    void this.show(Promise.all([fetchFees(txJson), service]));
  };

  /**
   * Resolves to the current cost in drops. If the selected fee is still high enough, that is the cost on the screen.
   * Otherwise, the screen shows the new cost as soon as the form may change.
   */
  async renewCost(): Promise<BigNumber> {
    const { level, service } = this.state;
    const offer = await fetchFees(this.props.txJson);
    const current = level && renewLevel(level, offer);
    if (current !== level) void this.show(Promise.resolve([offer, service]));
    return new BigNumber(current?.value ?? 0).plus(service.fee.value);
  }

  private async show(offers: Promise<[network: FeeLevels, service: ServiceOffer]>): Promise<void> {
    this.request += 1;
    const { request } = this;
    // A late answer is still shown. The network service has logged an error already.
    needed(offers).catch(async () => {
      await this.context.whenOver();
      if (request === this.request) this.setState({ hasFailed: true });
    });
    const answer = await offers.catch(() => undefined);
    await this.context.whenOver();
    if (!answer || request !== this.request) return;
    const [offer, service] = answer;
    this.setState({ offer, service, hasFailed: false });
    this.choose(this.state.level?.type ?? offer.suggested);
  }

  /** Selects the level by its type, because the amounts may have changed. */
  private choose = (type: FeeType): void => {
    const tell = () => {
      const { level, service } = this.state;
      if (level) this.props.onSelect?.(level, service.fee);
    };
    this.setState(({ offer }) => ({ level: offer?.availableFees.find((level) => level.type === type) }), tell);
  };

  private openList = (): void => {
    const { offer, level, service } = this.state;
    if (!offer || !level) return;
    Navigator.showOverlay(AppScreens.Overlay.SelectFee, {
      availableFees: offer.availableFees,
      selectedFee: level,
      serviceFee: service.fee,
      onSelect: ({ type }) => void this.context.whenOver().then(() => this.choose(type)),
      payer: this.props.source,
      transaction: this.props.txJson,
    });
  };

  override render() {
    const { hasFailed, level, service, offer } = this.state;
    const { txJson, source, containerStyle, textStyle } = this.props;
    const failure = hasFailed ? (
      <LoadFailure label={Localize.t('global.unableToLoadNetworkFee')} onRetry={this.load} />
    ) : null;
    if (!level || !offer) return failure ?? <LoadingFee style={containerStyle} />;

    const hookFee = nativeUnits(offer.feeHooks);
    const nativeAsset = NetworkService.getNativeAsset();
    const cost = new BigNumber(level.value).plus(service.fee.value);
    const fees = { fee: level.value, least: offer.availableFees[0]?.value, serviceFee: service.fee.value };
    return (
      <View style={AppStyles.gapExtraSml}>
        <FeeRow
          amount={nativeAmount(cost)}
          isHigh={findHighFees({ ...fees, transaction: txJson, payer: source }).length > 0}
          level={level.type}
          onPress={this.openList}
          style={containerStyle}
          testID="fee-picker"
          textStyle={textStyle}
        >
          <EditButton onPress={this.openList} subject={Localize.t('events.fees')} />
        </FeeRow>
        {/* The fee above is still the one that will be signed, until there is a new one. */}
        {failure}
        {offer.feeHooks > 0 ? (
          <InfoMessage label={Localize.t('global.hookFeeNotice', { hookFee, nativeAsset })} type="info" />
        ) : null}
        {service.fee.note ? <InfoMessage label={service.fee.note} type="info" /> : null}
      </View>
    );
  }
}
