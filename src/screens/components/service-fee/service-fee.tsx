/**
 * The service fee of a transaction whose network fee is settled already.
 */
import { useEffect, useRef, useState } from 'react';
import { type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { afterInteractions } from '#/platform/interactions';
import { LoadingFee } from '#/screens/components/fee-picker/loading-fee';
import { getServiceOffer, noServiceFee, type ServiceOffer } from '#/screens/components/fee-picker/offer';
import { styles } from '#/screens/components/fee-picker/styles';
import { nativeAmount } from '#/screens/components/native-amount';
import type { ServiceFee as Fee } from '#/services/backend-replies';
import type { Payload } from '#/services/payload/payload';
import type { Account } from '#/storage/models/account';
import { Card, InfoMessage } from '#/ui/kit';

export interface ServiceFeeProps {
  txJson: object;
  /** Who signs: some accounts pay none. */
  source?: Account;
  payload?: Payload;
  onSelect?: (serviceFee: Fee) => void;
  containerStyle?: StyleProp<ViewStyle>;
  textStyle?: StyleProp<TextStyle>;
}

export function ServiceFee({ containerStyle, textStyle, ...props }: ServiceFeeProps) {
  const offer = useOffer(props);
  if (!offer) return <LoadingFee style={containerStyle} />;
  return (
    <View style={AppStyles.gapExtraSml}>
      <Card style={[styles.row, containerStyle]} testID="service-fee">
        <Text adjustsFontSizeToFit numberOfLines={1} style={[styles.amount, textStyle]}>
          {describe(offer)}
        </Text>
      </Card>
      {offer.fee.note ? <InfoMessage label={offer.fee.note} type="info" /> : null}
    </View>
  );
}

/** Asked for once. */
function useOffer(props: Omit<ServiceFeeProps, 'containerStyle' | 'textStyle'>): ServiceOffer | undefined {
  const [offer, setOffer] = useState<ServiceOffer>();
  const current = useRef(props);
  current.current = props;

  useEffect(() => {
    let isShown = true;
    const opening = afterInteractions(async () => {
      const { txJson, source, payload } = current.current;
      const found = (await getServiceOffer(txJson, source, payload)) ?? { fee: noServiceFee, percentage: 0 };
      if (!isShown) return;
      setOffer(found);
      current.current.onSelect?.(found.fee);
    });
    return () => {
      isShown = false;
      opening.cancel();
    };
  }, []);
  return offer;
}

/** The amount is what will be signed: a percentage alone doesn't tell it. */
function describe({ fee, percentage }: ServiceOffer): string {
  const hasAmount = Number(fee.value) > 0;
  if (!percentage) return hasAmount ? nativeAmount(fee.value) : Localize.t('global.none');
  return hasAmount ? `${percentage}% (${nativeAmount(fee.value)})` : `${percentage}%`;
}
