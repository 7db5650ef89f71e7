/**
 * An icon on a tile. It is as large as the pictures around it.
 */
import { useContext } from 'react';
import { type ImageStyle, type StyleProp, View } from 'react-native';
import { AppSizes, type ImageName, StyleService } from '#/app/theme';
import { Icon } from '#/ui/kit/icon/icon';
import { OnTint } from '#/ui/kit/on-tint';

export interface IconTileProps {
  name: ImageName;
  /** The same measure as the `size` of an `Avatar`. */
  size?: number;
  iconStyle?: StyleProp<ImageStyle>;
}

export function IconTile({ name, size = 40, iconStyle }: IconTileProps) {
  const isOnTint = useContext(OnTint);
  const edge = AppSizes.scale(size);
  return (
    <View style={[styles.tile, isOnTint && styles.tileOnTint, { width: edge, height: edge }]}>
      <Icon name={name} size={18} style={[styles.icon, iconStyle]} />
    </View>
  );
}

const styles = StyleService.create({
  tile: { alignItems: 'center', justifyContent: 'center', backgroundColor: '$tint', borderRadius: 11 },
  tileOnTint: { backgroundColor: '$lightGrey' },
  icon: { tintColor: '$textSecondary' },
});
