import { Image, type ImageStyle, type StyleProp } from 'react-native';
import { AppSizes, type ImageName, Images } from '#/app/theme';

export interface IconProps {
  name: ImageName;
  /** The length of each side. It grows with the width of the screen. */
  size?: number;
  /** Gives the icon its colour, for example `AppStyles.imgColorGrey`. */
  style?: StyleProp<ImageStyle>;
}

export function Icon({ name, size = 25, style }: IconProps) {
  const edge = AppSizes.moderateScale(size);
  return <Image resizeMode="contain" source={Images[name]} style={[{ width: edge, height: edge }, style]} />;
}
