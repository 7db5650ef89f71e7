/**
 * Shows the service fee of a transaction whose network fee is set already.
 */
import { useEffect, useRef, useState } from 'react';
import { type StyleProp, type TextStyle, View, type ViewStyle } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { afterInteractions } from '#/platform/interactions';
import { findHighFees } from '#/screens/components/fee-list/high-fee';
import { FeeRow } from '#/screens/components/fee-picker/fee-row';
import { LoadingFee } from '#/screens/components/fee-picker/loading-fee';
import { fetchServiceFee, PAUSE, type ServiceOffer } from '#/screens/components/fee-picker/offer';
import { nativeAmount } from '#/screens/components/native-amount';
import { useStandstill } from '#/screens/components/standstill';
import type { ServiceFeeLevel } from '#/services/backend-replies';
import type { Payload } from '#/services/payload/payload';
import type { Account } from '#/storage/models/account';
import { InfoMessage } from '#/ui/kit';

interface ServiceFeeProps {
  txJson: object;
  /** The account that signs. Some accounts pay no service fee. */
  source?: Account;
  payload?: Payload;
  /**
   * Called after each answer that is still wanted, even if the fee is the same as before.
   */
  onSelect?: (serviceFee: ServiceFeeLevel) => void;
  containerStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
}

export function ServiceFee({ containerStyle, textStyle, ...props }: ServiceFeeProps) {
  const offer = useOffer(props);
  // Only seen before the first answer. Later requests leave the previous offer on the screen until
  // the new one arrives.
  if (!offer) return <LoadingFee style={containerStyle} />;
  return (
    <View style={AppStyles.gapExtraSml}>
      <FeeRow
        amount={describe(offer)}
        isHigh={findHighFees({ serviceFee: offer.fee.value, payer: props.source }).length > 0}
        style={containerStyle}
        testID="service-fee"
        textStyle={textStyle}
      />
      {offer.fee.note ? <InfoMessage label={offer.fee.note} type="info" /> : null}
    </View>
  );
}

function useOffer(props: Omit<ServiceFeeProps, 'containerStyle' | 'textStyle'>): ServiceOffer | undefined {
  const [offer, setOffer] = useState<ServiceOffer>();
  const current = useRef({ ...props, offer });
  // Renewed at each render, so that a delayed `ask` reads the latest props and offer, not those of
  // the render that started the effect.
  current.current = { ...props, offer };
  const standstill = useStandstill();
  // `JSON.stringify` drops keys that are `undefined`, so a new `LastLedgerSequence` alone asks for
  // no new fee: `{ Fee: '12', LastLedgerSequence: 90 }` and the same with 95 both give
  // `{"Fee":"12"}`.
  const transaction = JSON.stringify({ ...props.txJson, LastLedgerSequence: undefined });

  // biome-ignore lint/correctness/useExhaustiveDependencies: `transaction` contains everything that changes the fee.
  useEffect(() => {
    let isWanted = true;
    const ask = async () => {
      const { txJson, source, payload, offer: known } = current.current;
      const found = await fetchServiceFee({ txJson, source, payload, known });
      await standstill.whenOver();
      // Checked after both waits, because the transaction may change, or the component may go,
      // during either. An outdated answer then reaches neither the state nor `onSelect`.
      if (!isWanted) return;
      setOffer(found);
      current.current.onSelect?.(found.fee);
    };
    // The first request waits for running interactions. Once there is an offer, each change waits
    // for `PAUSE` instead, and the cleanup stops the timer of the change before it, so that quick
    // edits end in one request.
    const opening = current.current.offer ? undefined : afterInteractions(ask);
    const pause = opening ? undefined : setTimeout(ask, PAUSE);
    return () => {
      isWanted = false;
      opening?.cancel();
      clearTimeout(pause);
    };
  }, [standstill, transaction]);
  return offer;
}

/** Shows the amount, too, if the fee is a percentage, because the amount is what people sign. */
function describe({ fee, percentage }: ServiceOffer): string {
  const hasAmount = Number(fee.value) > 0;
  // Without a percentage, a value of "0" reads as the text for none. With a percentage of 2, a
  // value above 0 gives "2%" and the amount in brackets, and "0" gives "2%" alone.
  if (!percentage) return hasAmount ? nativeAmount(fee.value) : Localize.t('global.none');
  const share = `${Localize.formatNumber(percentage)}%`;
  return hasAmount ? `${share} (${nativeAmount(fee.value)})` : share;
}
