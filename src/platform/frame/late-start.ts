/**
 * Says when a part of the start doesn't come. It may still arrive, because lines can be slow, and the start then goes
 * on.
 */
import { coverPage } from './notice';

/** In milliseconds. */
const patience = 20_000;

export function tellIfLate<Part>(part: Promise<Part>): Promise<Part> {
  let uncover = () => {};
  const late = setTimeout(() => {
    const text = 'Kelvo has not arrived completely. Check your connection, or try again.';
    uncover = coverPage(text, 'Try again', () => location.reload());
  }, patience);
  return part.finally(() => {
    clearTimeout(late);
    uncover();
  });
}
