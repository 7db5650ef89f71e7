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
  /** A line of text below the label, as wide as the card. */
  children?: ReactNode;
  /** A small button or an icon beside the label. */
  end: ReactNode;
  style?: StyleProp<ViewStyle>;
}

export function AccountCard({ account, children, end, style }: AccountCardProps) {
  return (
    <Card style={[styles.card, style]} testID={`account-${account.address}`}>
      <View style={styles.top}>
        <Text numberOfLines={1} style={[AppStyles.pbold, styles.label]}>
          {account.label}
        </Text>
        {end}
      </View>
      {children ? <View style={styles.line}>{children}</View> : null}
      <View style={styles.bottom}>
        <Text style={[AppStyles.subtext, styles.caption]}>{`${Localize.t('global.address')}:`}</Text>
        <AddressText>{account.address}</AddressText>
      </View>
    </Card>
  );
}

const topHeight = AppSizes.scale(33);
const lineHeight = AppSizes.scale(20);
const bottomHeight = 39;

/** The height of a card with a line below its label. */
AccountCard.Height = AppSizes.paddingMid + topHeight + lineHeight + 10 + bottomHeight;

const styles = StyleService.create({
  card: { paddingBottom: 0 },
  top: { flexDirection: 'row', alignItems: 'center', gap: 10, height: topHeight },
  label: { flex: 1 },
  line: { justifyContent: 'center', height: lineHeight },
  bottom: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    gap: 10,
    height: bottomHeight,
    marginTop: 10,
    borderTopColor: '$transparentContrast',
    borderTopWidth: 1,
  },
  caption: { color: '$textSecondary' },
});
