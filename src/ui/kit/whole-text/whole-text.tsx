/**
 * A text that is always shown in full, however long it is. Only long rows of hexadecimal digits, which nobody reads,
 * scroll in a small window.
 */
import { ScrollView, type StyleProp, Text, type TextStyle } from 'react-native';

export interface WholeTextProps {
  style?: StyleProp<TextStyle>;
  children: string;
}

export const isProgram = (text: unknown): text is string => typeof text === 'string' && /^[0-9a-f]{1000,}$/i.test(text);

const WINDOW = 120;

export function WholeText({ style, children }: WholeTextProps) {
  const text = (
    <Text selectable style={style}>
      {children}
    </Text>
  );
  if (!isProgram(children)) return text;
  return (
    <ScrollView nestedScrollEnabled style={{ maxHeight: WINDOW }}>
      {text}
    </ScrollView>
  );
}
