/*
 * Draws the platform's spinner in a colour of the theme, with a translated label for screen
 * readers.
 */
import { ActivityIndicator, type StyleProp, type ViewStyle } from 'react-native';
import { StyleService } from '#/app/theme';
import { Texts } from '#/base/localize/texts';

export interface LoadingIndicatorProps {
  /** White, black, or the colour that is easiest to see in the theme. */
  color?: 'light' | 'dark' | 'default';
  size?: 'small' | 'large';
  animating?: boolean;
  style?: StyleProp<ViewStyle>;
}

/**
 * Names of theme colours, looked up during each render. A `color` of null isn't replaced by the
 * default parameter, so the lookup itself falls back to `default`.
 */
const colors = { light: '$white', dark: '$black', default: '$contrast' };

export function LoadingIndicator({
  color = 'default',
  size = 'small',
  animating = true,
  style,
}: LoadingIndicatorProps) {
  return (
    <ActivityIndicator
      accessibilityLabel={Texts.t('global.loading')}
      animating={animating}
      color={StyleService.value(colors[color] ?? colors.default)}
      size={size}
      style={style}
    />
  );
}
