/**
 * Shows a text that somebody else has written. All of it will be signed, so it is never shortened.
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
