/**
 * Shows the balance, the name and the issuer of a token.
 */
import { Text, View } from 'react-native';
import { copyText } from '#/app/dialogs/copy-text';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { TokenAvatar, TokenIcon } from '#/screens/components/token-avatar/token-avatar';
import { confirmInAlert } from '#/screens/overlays/alert/confirm-in-alert';
import { pictureOf } from '#/storage/models/currency';
import type { TrustLine } from '#/storage/models/trust-line';
import { AmountText, Icon, TouchableDebounce } from '#/ui/kit';
import { usePicture } from '#/ui/kit/use-picture';
import { styles } from './styles';

/**
 * The text is drawn from the line itself, so a new balance or name shows when the card draws
 * again. The issuer's name is shortened for the row, but a tap passes on the full address.
 */
export function TokenSummary({ token }: { token: TrustLine }) {
  // Without a picture the avatar gets no token, whereas the small icon next to the balance gets it
  // in either case.
  const hasPicture = usePicture(pictureOf(token.currency));
  return (
    <View style={styles.token}>
      <AmountText
        prefix={<TokenIcon containerStyle={styles.balanceIcon} size={15} token={token} />}
        style={styles.balance}
        testID="token-balance"
        value={token.balance}
      />
      <View style={styles.names}>
        <TokenAvatar size={35} token={hasPicture ? token : undefined} />
        <View style={styles.nameLines}>
          <Text
            accessibilityRole="header"
            ellipsizeMode="middle"
            numberOfLines={1}
            style={[AppStyles.subtext, AppStyles.bold]}
          >
            {token.getFormattedCurrency()}
          </Text>
          <TouchableDebounce
            accessibilityLabel={`${Localize.t('account.copyAddress')}: ${token.getFormattedIssuer()}`}
            onPress={() => offerIssuerAddress(token.currency?.issuer ?? '')}
            style={styles.issuer}
            testID="copy-issuer-button"
          >
            <Text numberOfLines={1} style={styles.issuerName}>
              {token.getFormattedIssuer(undefined, 19)}
            </Text>
            <Icon name="IconCopy" size={15} style={styles.issuerIcon} />
          </TouchableDebounce>
        </View>
      </View>
    </View>
  );
}

/** Warns people before they copy the address of an issuer, because money that they send there is lost. */
async function offerIssuerAddress(issuerAddress: string): Promise<void> {
  // The warning contains the address itself, so people see what they are about to copy.
  const text = Localize.t('asset.copyIssuerAddressWarning', { issuerAddress });
  const proceed = Localize.t('global.IUnderstand');
  // People who don't agree leave here, and their clipboard stays as it was. The call waits for the
  // answer, so copying can't run ahead of the warning.
  if (!(await confirmInAlert({ type: 'warning', text, proceed, isUsual: true }))) return;
  // The second text tells people that the address, not the name they tapped, is now on the
  // clipboard.
  await copyText(issuerAddress, Localize.t('asset.issuerAddressCopiedToClipboard'));
}
