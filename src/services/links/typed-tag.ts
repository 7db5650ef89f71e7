/**
 * Reads the text in a field for a destination tag. People may paste it with its caption.
 */
import { inLatinDigits } from '#/base/written-number';
import { readText } from './read-text';
import { StringType } from './string-type';

/** Returns a text that isn't a tag as people have typed it. Without a part of it, it could be another tag. */
export function readTypedTag(text: string): string {
  const typed = inLatinDigits(text);
  const reading = readText(typed);
  return reading.type === StringType.XrplDestinationTag ? String(reading.tag) : typed;
}
