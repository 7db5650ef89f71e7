import { Image, type ImageStyle, type StyleProp } from 'react-native';
import { AppSizes, type ImageName, Images } from '#/app/theme';

export interface IconProps {
  name: ImageName;
  /** Length of the edges; the screen's width scales it. */
  size?: number;
  /** Gives the icon its colour, for example `AppStyles.imgColorGrey`. */
  style?: StyleProp<ImageStyle>;
}

export function Icon({ name, size = 25, style }: IconProps) {
  const edge = AppSizes.moderateScale(size);
  return <Image resizeMode="contain" source={Images[name]} style={[{ width: edge, height: edge }, style]} />;
}
