/**
 * A text that somebody else has written. All of it is signed, so all of it is there.
 */
import { WholeText } from '#/ui/kit';
import type { TextRow } from './rows';
import { TemplateStyles } from './styles';

interface LongTextProps extends Pick<TextRow, 'isDanger' | 'isLarge'> {
  children: string;
}

export function LongText({ children, isDanger, isLarge }: LongTextProps) {
  return (
    <WholeText style={[TemplateStyles.value, isLarge && TemplateStyles.large, isDanger && TemplateStyles.danger]}>
      {children}
    </WholeText>
  );
}
