/**
 * A text that somebody else has written. A long one opens by a press: it never pushes away what matters.
 */
import { Text } from 'react-native';
import { ReadMore } from '#/ui/kit';
import type { TextRow } from './rows';
import { TemplateStyles } from './styles';

/** Two lines and a bit: an identifier of the ledger is shown whole. */
const SHORT = 80;

interface LongTextProps extends Pick<TextRow, 'isDanger' | 'isLarge'> {
  children: string;
}

export function LongText({ children, isDanger, isLarge }: LongTextProps) {
  const style = [TemplateStyles.value, isLarge && TemplateStyles.large, isDanger && TemplateStyles.danger];
  if (children.length > SHORT || /[\r\n\u2028\u2029]/.test(children)) {
    return (
      <ReadMore numberOfLines={3} textStyle={style}>
        {children}
      </ReadMore>
    );
  }
  return (
    <Text selectable style={style}>
      {children}
    </Text>
  );
}
