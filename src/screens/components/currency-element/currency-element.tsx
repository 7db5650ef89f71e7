/**
 * Shows a currency of the ledger: a token with the name and address of its issuer, or the native asset.
 */
import { type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { NetworkService } from '#/ledger/network/network-service';
import { AccountAvatar } from '#/screens/components/account-element/account-avatar';
import { LoadingName } from '#/screens/components/account-element/loading-name';
import { useAccountName } from '#/screens/components/use-account-name';
import { AddressText, Avatar, HorizontalLine, ListRow } from '#/ui/kit';

interface CurrencyElementProps {
  /** `undefined` for the native asset. */
  issuer?: string;
  /** The code as the ledger writes it. */
  currency: string;
  textStyle?: StyleProp<TextStyle>;
  containerStyle?: StyleProp<ViewStyle>;
}

export function CurrencyElement({ issuer, currency, textStyle, containerStyle }: CurrencyElementProps) {
  const issuerInfo = useAccountName(issuer);
  const code = NormalizeCurrencyCode(currency);
  const row = { style: containerStyle, titleStyle: textStyle, testID: `currency-${issuer ?? 'native'}-${currency}` };
  if (!issuer) {
    return <ListRow {...row} picture={<Avatar border size={35} source={pictureOfNative(currency)} />} title={code} />;
  }
  return (
    <ListRow
      {...row}
      picture={<AccountAvatar address={issuer} isApproved={issuerInfo?.kycApproved} size={35} />}
      subtitle={
        <View style={AppStyles.flex1}>
          <AddressText style={textStyle}>{issuer}</AddressText>
          <HorizontalLine height={1} style={styles.rule} />
          <Text numberOfLines={1} style={AppStyles.subtext}>{`${Localize.t('global.currency')}: ${code}`}</Text>
        </View>
      }
      title={issuerInfo ? issuerInfo.name || Localize.t('global.noNameFound') : <LoadingName />}
    />
  );
}

/**
 * The native asset of another network gets the picture of an unknown token. So does the network's own one if it has no
 * picture.
 */
function pictureOfNative(currency: string): { uri: string } {
  const uri = currency === NetworkService.getNativeAsset() && NetworkService.getNativeAssetIcons().asset;
  return uri ? { uri } : StyleService.getImage('ImageUnknownTrustLine');
}

const styles = StyleService.create({ rule: { marginVertical: 5 } });
