/**
 * A row of a list: a picture, a title above a second line, and an amount or a button at the end.
 */
import type { ReactNode } from 'react';
import { type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { AppStyles } from '#/app/theme';
import { TouchableDebounce, type TouchableDebounceProps } from '#/ui/kit/touchable-debounce/touchable-debounce';
import { styles } from './styles';

export interface ListRowProps extends Pick<TouchableDebounceProps, 'isPassedOver'> {
  /** An `Avatar` or an `IconTile`. */
  picture?: ReactNode;
  title?: ReactNode;
  titleStyle?: StyleProp<TextStyle>;
  /** Drawn right after the title, for example a badge. */
  titleEnd?: ReactNode;
  /** Use an `AddressText` for an address. */
  subtitle?: ReactNode;
  subtitleStyle?: StyleProp<TextStyle>;
  subtitleEnd?: ReactNode;
  /** Drawn at the end of the row, for example an amount or a button. It leaves enough room for the title. */
  children?: ReactNode;
  /** `true` for the row that is chosen in its list. */
  isChosen?: boolean;
  onPress?: () => void;
  style?: StyleProp<ViewStyle>;
  testID?: string;
}

export function ListRow({ picture, title, subtitle, children, isChosen, ...props }: ListRowProps) {
  return (
    <TouchableDebounce
      activeOpacity={0.8}
      aria-current={isChosen}
      isPassedOver={props.isPassedOver}
      onPress={props.onPress}
      style={[styles.row, isChosen && styles.rowChosen, props.style]}
      testID={props.testID}
    >
      {picture}
      <View style={styles.texts}>
        <Line end={props.titleEnd} style={[AppStyles.subtext, AppStyles.bold, props.titleStyle]} text={title} />
        <Line end={props.subtitleEnd} style={[styles.subtitle, props.subtitleStyle]} text={subtitle} />
      </View>
      {children ? <View style={styles.end}>{children}</View> : null}
    </TouchableDebounce>
  );
}

function Line({ text, end, style }: { text: ReactNode; end: ReactNode; style: StyleProp<TextStyle> }) {
  if (!text) return null;
  return (
    <View style={styles.line}>
      {typeof text === 'string' ? (
        <Text numberOfLines={1} style={[style, styles.text]}>
          {text}
        </Text>
      ) : (
        text
      )}
      {end}
    </View>
  );
}
