import { AppFonts, AppStyles, StyleService } from '#/app/theme';
import type { AmountValue } from '#/ledger/model/fields';
import { getNativeAsset, NormalizeCurrencyCode, NormalizeTokenName } from '#/ledger/model/monetary';
import { TokenAvatar } from '#/screens/components/token-avatar/token-avatar';
import { pictureOf } from '#/storage/models/currency';
import { CurrencyRepository } from '#/storage/repositories';
import { AmountText, Avatar, ListRow, TextPlaceholder } from '#/ui/kit';
import { issuerInPaths, type PaymentOption } from './find-payment-options';

interface PaymentOptionItemProps {
  /** `undefined` while the options load. */
  item?: PaymentOption;
  /** The amount that the recipient gets. */
  amount: AmountValue;
  isSelected: boolean;
  onPress: () => void;
}

export function PaymentOptionItem({ item, amount, isSelected, onPress }: PaymentOptionItemProps) {
  if (!item) {
    return (
      <ListRow
        picture={<Avatar isLoading size={35} />}
        title={<TextPlaceholder isLoading length={10} style={AppStyles.subtext} />}
      >
        <TextPlaceholder isLoading length={8} style={styles.amount} />
      </ListRow>
    );
  }
  const spent = item.source_amount;
  if (typeof spent === 'string') {
    return (
      <ListRow
        isChosen={isSelected}
        onPress={onPress}
        picture={<TokenAvatar border size={35} token="Native" />}
        testID="payment-option-native"
        title={getNativeAsset()}
      >
        <AmountText immutable style={styles.amount} value={spent} />
      </ListRow>
    );
  }
  const issuer = item.paths_computed.length === 0 ? amount.issuer : issuerInPaths(item.paths_computed);
  const token = CurrencyRepository.findOne({ issuer: issuer ?? '', currencyCode: spent.currency });
  const code = NormalizeCurrencyCode(spent.currency);
  const picture = pictureOf(token);
  return (
    <ListRow
      isChosen={isSelected}
      onPress={onPress}
      picture={
        <Avatar border size={35} source={picture ? { uri: picture } : StyleService.getImage('ImageUnknownTrustLine')} />
      }
      subtitle={`${token?.issuerName ?? ''} ${code}`.trim()}
      testID={`payment-option-${code}`}
      title={token?.name ? NormalizeTokenName(token.name) : code}
    >
      <AmountText immutable style={styles.amount} value={spent.value} />
    </ListRow>
  );
}

const styles = StyleService.create({
  amount: { fontFamily: AppFonts.base.familyMonoBold, fontSize: AppFonts.p.size, color: '$textPrimary' },
});
