/**
 * Shows an asset of an account with its balance. For the native asset, it shows how much can be spent.
 */
import { Text, View } from 'react-native';
import { AppFonts, AppStyles, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { NetworkService } from '#/ledger/network/network-service';
import { CalculateAvailableBalance } from '#/ledger/network/reserve';
import { TokenAvatar } from '#/screens/components/token-avatar/token-avatar';
import { useTokenUpdates } from '#/screens/components/use-token-updates';
import type { Account } from '#/storage/models/account';
import type { TrustLine } from '#/storage/models/trust-line';
import { AmountText } from '#/ui/kit';

/** A `string` means the native asset. */
export type HeldAsset = string | TrustLine;

interface CurrencyItemProps {
  /**
   * Needed only for the native asset, whose spendable amount is worked out from the account.
   * Without it, that amount is shown as 0. A token brings its own balance.
   */
  account?: Account;
  /**
   * Only the type of a `string` counts here, not its text: the name shown comes from the network
   * service.
   */
  item: HeldAsset;
  selected?: boolean;
}

export function CurrencyItem({ account, item, selected }: CurrencyItemProps) {
  // Hooks can't depend on a condition, so this runs for the native asset as well.
  useTokenUpdates();
  // TypeScript narrows `item` through this constant, so the token's methods and balance can be
  // used wherever it is `false`. That works only while `item` is never reassigned.
  const isNative = typeof item === 'string';
  // The no-break spaces keep the hyphen together with the currency and the issuer.
  const name = isNative
    ? NetworkService.getNativeAsset()
    : `${item.getFormattedCurrency()}\u00a0-\u00a0${item.getFormattedIssuer()}`;
  return (
    <View style={styles.row}>
      <TokenAvatar border={!isNative} size={35} token={isNative ? 'Native' : item} />
      <View style={styles.texts}>
        <Text numberOfLines={1} style={[AppStyles.pbold, selected && AppStyles.colorBlue]}>
          {name}
        </Text>
        {isNative ? (
          <Text numberOfLines={1} style={styles.balance}>
            {`${Localize.t('global.available')}: ${Localize.formatNumber(account ? CalculateAvailableBalance(account) : 0)}`}
          </Text>
        ) : (
          <AmountText
            prefix={`${Localize.t('global.balance')}: `}
            style={styles.balance}
            toggleDisabled
            value={item.balance}
          />
        )}
      </View>
    </View>
  );
}

/**
 * `flex-start` keeps the name and balance as wide as their text, rather than stretched across the
 * row.
 */
const styles = StyleService.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  texts: { flex: 1, minWidth: 0, alignItems: 'flex-start' },
  balance: { fontFamily: AppFonts.base.family, fontSize: AppFonts.subtext.size * 0.9, color: '$textSecondary' },
});
