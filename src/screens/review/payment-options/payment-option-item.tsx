/*
 * Draws one row for a way to pay: a placeholder, the native asset or a token. The type of
 * `source_amount` decides between the last two, since a string stands for native units and an
 * object for a token. Names and pictures of tokens come from the stored currencies, with the code
 * and a shortened address as fallbacks. The row keeps no selection of its own; its parent passes
 * that in and handles the press.
 */
import { AppFonts, AppStyles, StyleService } from '#/app/theme';
import { Truncate } from '#/base/strings';
import { getNativeAsset, NormalizeCurrencyCode, NormalizeTokenName } from '#/ledger/model/monetary';
import { issuersInPaths } from '#/ledger/network/ledger-path-finding';
import { TokenAvatar } from '#/screens/components/token-avatar/token-avatar';
import { pictureOf } from '#/storage/models/currency';
import { CurrencyRepository } from '#/storage/repositories';
import { AmountText, Avatar, ListRow, TextPlaceholder } from '#/ui/kit';
import type { PaymentOption } from './find-payment-options';

interface PaymentOptionItemProps {
  /** `undefined` while the options load. */
  item?: PaymentOption;
  isSelected: boolean;
  onPress: () => void;
}

export function PaymentOptionItem({ item, isSelected, onPress }: PaymentOptionItemProps) {
  // The placeholder has no `onPress`, so nothing can be chosen before the options arrive.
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
  // The issuers come from the paths. For a payment without an exchange the paths are empty, so the
  // issuer of the amount itself is used. The first issuer also decides the picture and title of
  // the row.
  const [issuer = spent.issuer ?? '', ...others] = issuersInPaths(item.paths_computed);
  const tokenOf = (issuer: string) => CurrencyRepository.findOne({ issuer, currencyCode: spent.currency });
  // `||` also skips an empty name, so the shortened address is shown then.
  const nameOf = (issuer: string) => tokenOf(issuer)?.issuerName || Truncate(issuer, 11);
  const token = tokenOf(issuer);
  const code = NormalizeCurrencyCode(spent.currency);
  const picture = pictureOf(token);
  return (
    <ListRow
      isChosen={isSelected}
      onPress={onPress}
      picture={
        <Avatar border size={35} source={picture ? { uri: picture } : StyleService.getImage('ImageUnknownTrustLine')} />
      }
      subtitle={`${[issuer, ...others].map(nameOf).join(', ')} ${code}`.trim()}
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
