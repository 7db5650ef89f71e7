/**
 * `StyleSheet` with styles that stay plain objects. The original `create` turns them into CSS classes, and any inline
 * style wins over a class. On a phone, the later style in a list wins.
 */
import { StyleSheet as WebStyleSheet } from 'react-native-web';

export const StyleSheet = {
  absoluteFill: { position: 'absolute', left: 0, right: 0, top: 0, bottom: 0 },
  hairlineWidth: 1,
  create: <Styles>(styles: Styles): Styles => styles,
  compose: WebStyleSheet.compose,
  flatten: WebStyleSheet.flatten,
} as const;
