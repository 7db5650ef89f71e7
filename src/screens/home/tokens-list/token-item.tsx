/**
 * A token of the account: its name and issuer, and the balance or, while the list is being sorted, the means to move it.
 */
import { Text, View } from 'react-native';
import { AppSizes, AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { TokenAvatar, TokenIcon } from '#/screens/components/token-avatar/token-avatar';
import { usePicture } from '#/screens/home/use-picture';
import { pictureOf } from '#/storage/models/currency';
import type { TrustLine } from '#/storage/models/trust-line';
import { AmountText, Badge, BadgeType, Button, Icon, ListRow, RowGrip } from '#/ui/kit';
import { styles } from './styles';

interface TokenItemProps {
  token: TrustLine;
  reorderEnabled: boolean;
  discreetMode: boolean;
  /** Asks for pictures without colours. */
  saturate?: boolean;
}

export function TokenItem({ token, reorderEnabled, discreetMode, saturate }: TokenItemProps) {
  const hasPicture = usePicture(pictureOf(token.currency));
  const pool = token.isLiquidityPoolToken() ? <Badge label="LP" type={BadgeType.Planned} /> : null;
  return (
    <ListRow
      picture={
        <View style={styles.avatar}>
          <TokenAvatar
            badge={getTokenAvatarBadge(token)}
            saturate={saturate}
            size={35}
            token={hasPicture ? token : undefined}
          />
        </View>
      }
      style={styles.token}
      subtitle={token.getFormattedIssuer()}
      testID={token.currency?.id}
      title={
        <Text ellipsizeMode="middle" numberOfLines={1} style={[AppStyles.subtext, AppStyles.bold, styles.name]}>
          {token.getFormattedCurrency()}
        </Text>
      }
      titleEnd={pool}
    >
      {reorderEnabled ? (
        <RowGrip>
          <View style={styles.handle}>
            <Icon name="IconReorderHandle" size={15} style={AppStyles.imgColorGrey} />
          </View>
        </RowGrip>
      ) : (
        <AmountText
          discreet={discreetMode}
          discreetStyle={AppStyles.colorGrey}
          prefix={
            <TokenIcon
              containerStyle={styles.iconBox}
              saturate={saturate}
              style={[styles.icon, discreetMode && AppStyles.imgColorGrey]}
              token={token}
            />
          }
          style={styles.balance}
          value={token.balance}
        />
      )}
    </ListRow>
  );
}

TokenItem.Height = AppSizes.scale(55);

/** Stands before the grip of its row. */
export const MoveToTop = ({ onPress }: { onPress: () => void }) => (
  <Button
    accessibilityLabel={Localize.t('home.moveToTop')}
    icon="IconSortTop"
    iconSize={13}
    iconStyle={AppStyles.imgColorGrey}
    light
    onPress={onPress}
    roundedMini
    style={styles.moveToTop}
  />
);

/** A line that others can move value through, or that takes no more, is to be repaired: that is more urgent than a mark. */
function getTokenAvatarBadge(token: TrustLine) {
  const isOrdinary = !token.obligation && !token.isLiquidityPoolToken();
  if (isOrdinary && (!token.no_ripple || Number(token.limit) === 0)) {
    return () => <Icon name="ImageTriangle" size={15} />;
  }
  if (!token.favorite) return undefined;
  return () => (
    <View style={styles.star}>
      <Icon name="IconStarFull" size={10} style={AppStyles.imgColorWhite} />
    </View>
  );
}
