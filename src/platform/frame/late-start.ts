/**
 * Says when a part of the start doesn't come. It may still arrive, because lines can be slow, and the start then goes
 * on.
 */
import { drawNotice } from './notice';

/** In milliseconds. */
const patience = 20_000;

export function tellIfLate<Part>(part: Promise<Part>): Promise<Part> {
  let notice: HTMLElement | undefined;
  const late = setTimeout(() => {
    const text = 'Kelvo has not arrived completely. Check your connection, or try again.';
    notice = drawNotice(text, ['Try again', () => location.reload()]);
    document.body.append(notice);
  }, patience);
  return part.finally(() => {
    clearTimeout(late);
    notice?.remove();
  });
}
