/**
 * The pictures of an asset: a square one for rows and cards, and a small one that stands before an amount.
 */
import { type ColorValue, Image, type ImageStyle, type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { useNetwork } from '#/screens/components/use-network';
import type { TrustLine } from '#/storage/models/trust-line';
import { Avatar, type AvatarProps } from '#/ui/kit';
import { avatarOf, avatarsOfPair, iconOf, type PicturedToken, withoutColors } from './pictures';

export type { PicturedToken };

interface TokenAvatarProps
  extends Pick<AvatarProps, 'size' | 'imageScale' | 'border' | 'badge' | 'badgeColor' | 'containerStyle'> {
  token?: PicturedToken;
  /**
   * Two assets that are shown in place of one. A text is the code of the native asset, or stands for a token that the
   * app doesn't have.
   */
  tokenPair?: (TrustLine | string)[];
  /** The colour behind a pair. */
  backgroundColor?: ColorValue;
  /** Shows the picture without colours. */
  saturate?: boolean;
}

/** With a fraction of a pixel, a small circle wouldn't look round. */
const pixels = (size: number) => Math.round(AppSizes.scale(size));

const partSize = 21;

export function TokenAvatar({ token, tokenPair, size = 40, backgroundColor, saturate, ...avatar }: TokenAvatarProps) {
  useNetwork();
  const { containerStyle = styles.transparent } = avatar;
  const pair = avatarsOfPair(token, tokenPair);
  if (pair) {
    return (
      <View style={[styles.pair, { width: pixels(size), height: pixels(size), backgroundColor }, containerStyle]}>
        <PairPart left={-2} picture={pair[0]} top={-1} />
        <PairPart left={14} picture={pair[1]} top={12} />
      </View>
    );
  }
  const address = avatarOf(token);
  if (!address) return <Text style={AppStyles.pbold}>?</Text>;
  const source = { uri: saturate ? withoutColors(address) : address };
  return <Avatar {...avatar} containerStyle={containerStyle} size={size} source={source} />;
}

function PairPart({ picture, left, top }: { picture: string; left: number; top: number }) {
  return (
    <View style={[styles.part, { left: pixels(left), top: pixels(top) }]}>
      <Avatar
        containerStyle={[styles.round, styles.disc]}
        imageStyle={styles.round}
        size={partSize}
        source={{ uri: picture }}
      />
    </View>
  );
}

interface TokenIconProps {
  token?: PicturedToken;
  size?: number;
  /** Shows the picture without colours. */
  saturate?: boolean;
  style?: StyleProp<ImageStyle>;
  containerStyle?: StyleProp<ViewStyle>;
}

export function TokenIcon({ token, size = 12, saturate, style, containerStyle }: TokenIconProps) {
  useNetwork();
  const address = iconOf(token);
  if (!address) return null;
  const uri = saturate ? withoutColors(address, StyleService.value('$background')) : address;
  const edge = pixels(size);
  return (
    <View style={containerStyle}>
      <Image source={{ uri }} style={[{ width: edge, height: edge, borderRadius: edge / 2 }, style]} />
    </View>
  );
}

const partEdge = pixels(partSize);

const styles = StyleService.create({
  transparent: { backgroundColor: '$transparent' },
  pair: { borderRadius: 5 },
  part: { position: 'absolute' },
  disc: { backgroundColor: '$light' },
  round: { width: partEdge, height: partEdge, borderRadius: partEdge / 2 },
});
