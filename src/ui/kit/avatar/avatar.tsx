/**
 * A picture in a rounded frame, or the initials of a name whose picture can't be shown. It shows a pulsing placeholder
 * while it loads, and can have a small badge.
 */
import { type ReactNode, useContext } from 'react';
import {
  Animated,
  type ColorValue,
  Image,
  type ImageSourcePropType,
  type ImageStyle,
  type StyleProp,
  Text,
  View,
  type ViewStyle,
} from 'react-native';
import { AppSizes, type ImageName } from '#/app/theme';
import { Icon } from '#/ui/kit/icon/icon';
import { memoThemed } from '#/ui/kit/memo-themed';
import { OnTint } from '#/ui/kit/on-tint';
import { TextAvatar } from '#/ui/kit/text-avatar/text-avatar';
import { useLoadingFade } from '#/ui/kit/use-loading-fade';
import { usePicture } from '#/ui/kit/use-picture';
import { styles } from './styles';

export interface AvatarProps {
  source?: ImageSourcePropType;
  /** Its initials are shown while there is no picture. */
  name?: string;
  size?: number;
  /** The size of the picture as a part of the frame's size. */
  imageScale?: number;
  border?: boolean;
  imageStyle?: StyleProp<ImageStyle>;
  containerStyle?: StyleProp<ViewStyle>;
  isLoading?: boolean;
  /** The name of an icon, or a function that draws the badge. */
  badge?: ImageName | (() => ReactNode);
  badgeColor?: ColorValue;
  /** The text of the badge for people who can't see it. */
  badgeLabel?: string;
}

function PlainAvatar({ size = 40, border = false, imageScale = 1, isLoading = false, ...props }: AvatarProps) {
  const { pulse, fadeIn } = useLoadingFade(isLoading);
  const address: string | undefined = props.name === undefined ? undefined : Object(props.source).uri;
  const hasPicture = usePicture(address) && address;
  const edge = AppSizes.scale(size) + (border ? 1.3 : 0);
  const frame = [
    styles.container,
    useContext(OnTint) && styles.containerOnTint,
    border && styles.border,
    { width: edge, height: edge },
  ];

  if (isLoading) {
    return <Animated.View style={[frame, styles.placeholder, props.containerStyle, { opacity: pulse }]} />;
  }
  const imageEdge = AppSizes.scale(size) * imageScale;
  const isNamed = props.name !== undefined && !hasPicture;
  return (
    <View>
      <Animated.View style={[frame, isNamed && styles.named, { opacity: fadeIn }, props.containerStyle]}>
        {isNamed ? <TextAvatar label={props.name} size={edge} /> : null}
        {props.source && !isNamed ? (
          <Image
            resizeMode="cover"
            source={props.source}
            style={[styles.image, border && styles.border, { width: imageEdge, height: imageEdge }, props.imageStyle]}
          />
        ) : null}
      </Animated.View>
      <AvatarBadge badge={props.badge} color={props.badgeColor} label={props.badgeLabel} size={size} />
    </View>
  );
}

interface BadgeProps {
  badge: AvatarProps['badge'];
  color?: ColorValue;
  label?: string;
  size: number;
}

function AvatarBadge({ badge, color, label, size }: BadgeProps) {
  if (!badge) return null;
  const corner = { bottom: -0.12 * size, right: -0.15 * size };
  if (typeof badge === 'function') return <View style={[styles.badgeContainer, corner]}>{badge()}</View>;
  return (
    <View
      style={[
        styles.badgeContainerText,
        corner,
        { borderRadius: size / 2, padding: 0.07 * size },
        color !== undefined && { backgroundColor: color },
      ]}
    >
      <Icon name={badge} size={0.18 * size} style={styles.badge} />
      {/* This is a text, because people who read line by line with a screen reader don't get to pictures. */}
      {label ? <Text style={styles.badgeLabel}>{label}</Text> : null}
    </View>
  );
}

export const Avatar = memoThemed(PlainAvatar);
