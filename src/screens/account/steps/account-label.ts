/**
 * Adjusts the labels that people type for their accounts.
 */
import { AppConfig } from '#/base/constants';

const characters = new Intl.Segmenter();

/**
 * Removes line breaks, and cuts the text to the length that can be stored. Leaves out a character that doesn't fit
 * completely.
 */
export function fitLabel(text: string): string {
  let label = '';
  for (const { segment } of characters.segment(text.replace(/[\r\n]+/g, ''))) {
    if (label.length + segment.length > AppConfig.accountLabelLimit) break;
    label += segment;
  }
  return label;
}
