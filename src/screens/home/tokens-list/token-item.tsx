/**
 * A token in the list, with its name, issuer and balance. While people sort the list, a handle replaces the balance.
 */
import { Text, View } from 'react-native';
import { AppSizes, AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { TokenAvatar, TokenIcon } from '#/screens/components/token-avatar/token-avatar';
import { faultOf } from '#/screens/home/token-settings/line-state';
import { pictureOf } from '#/storage/models/currency';
import type { TrustLine } from '#/storage/models/trust-line';
import { AmountText, Badge, BadgeType, Button, Icon, ListRow, RowGrip } from '#/ui/kit';
import { usePicture } from '#/ui/kit/use-picture';
import { styles } from './styles';

interface TokenItemProps {
  token: TrustLine;
  reorderEnabled: boolean;
  discreetMode: boolean;
  /** `true` shows the pictures without colours, despite its name. */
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

/** The button that moves a token to the top of the list. It stands left of the handle. */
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

/**
 * Marks a trust line that needs repair with a warning, and a favourite with a star. The warning is more urgent, because
 * others can move value through the line, or it can't receive more of the token.
 */
function getTokenAvatarBadge(token: TrustLine) {
  if (faultOf(token)) return () => <Icon name="ImageTriangle" size={15} />;
  if (!token.favorite) return undefined;
  return () => (
    <View style={styles.star}>
      <Icon name="IconStarFull" size={10} style={AppStyles.imgColorWhite} />
    </View>
  );
}
