/**
 * Style sheets stay plain objects. The real `create` turns them into CSS classes, and a class gives way to any inline
 * style, whatever their order in the list: a phone lets the later style win.
 */
import { StyleSheet as WebStyleSheet } from 'react-native-web';

export const StyleSheet = {
  absoluteFill: { position: 'absolute', left: 0, right: 0, top: 0, bottom: 0 },
  hairlineWidth: 1,
  create: <Styles>(styles: Styles): Styles => styles,
  compose: WebStyleSheet.compose,
  flatten: WebStyleSheet.flatten,
} as const;
