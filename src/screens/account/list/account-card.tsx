/**
 * An account in the lists on which people manage their accounts.
 */
import type { ReactNode } from 'react';
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import type { Account } from '#/storage/models/account';
import { AddressText, Card } from '#/ui/kit';

interface AccountCardProps {
  account: Account;
  /** Shown below the label. */
  children?: ReactNode;
  /** A small button or an icon at the end of the row. */
  end: ReactNode;
  style?: StyleProp<ViewStyle>;
}

export function AccountCard({ account, children, end, style }: AccountCardProps) {
  return (
    <Card style={[styles.card, style]} testID={`account-${account.address}`}>
      <View style={styles.top}>
        <View style={styles.texts}>
          <Text numberOfLines={1} style={AppStyles.pbold}>
            {account.label}
          </Text>
          {children}
        </View>
        {end}
      </View>
      <View style={styles.bottom}>
        <Text style={[AppStyles.subtext, styles.caption]}>{`${Localize.t('global.address')}:`}</Text>
        <AddressText>{account.address}</AddressText>
      </View>
    </Card>
  );
}

const topHeight = AppSizes.scale(33);
const bottomHeight = 39;

AccountCard.Height = AppSizes.paddingMid + topHeight + 10 + bottomHeight;

const styles = StyleService.create({
  card: { height: AccountCard.Height, paddingBottom: 0 },
  top: { flexDirection: 'row', alignItems: 'center', gap: 10, height: topHeight, marginBottom: 10 },
  texts: { flex: 1, minWidth: 0 },
  bottom: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 10,
    height: bottomHeight,
    borderTopColor: '$transparentContrast',
    borderTopWidth: 1,
  },
  caption: { color: '$textSecondary' },
});
