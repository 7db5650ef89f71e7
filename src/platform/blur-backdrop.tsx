/**
 * A view that blurs and tints everything behind it.
 */
import { View, type ViewProps } from 'react-native';

type BlurBackdropProps = ViewProps & {
  blurType: 'dark' | 'light';
  /** The radius of the blur. */
  blurAmount: number;
};

export function BlurBackdrop({ blurType, blurAmount, style, ...rest }: BlurBackdropProps) {
  const look = {
    backdropFilter: `blur(${blurAmount}px)`,
    backgroundColor: blurType === 'dark' ? 'rgba(0,0,0,0.4)' : 'rgba(255,255,255,0.4)',
  };
  return <View {...rest} style={[look, style]} />;
}
