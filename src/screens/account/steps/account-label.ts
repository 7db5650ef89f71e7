/**
 * Labels that people give to accounts.
 */
import { AppConfig } from '#/base/constants';

const characters = new Intl.Segmenter();

/** On one line, and cut to what can be stored. A character that doesn't fit as a whole is left out. */
export function fitLabel(text: string): string {
  let label = '';
  for (const { segment } of characters.segment(text.replace(/[\r\n]+/g, ''))) {
    if (label.length + segment.length > AppConfig.accountLabelLimit) break;
    label += segment;
  }
  return label;
}
