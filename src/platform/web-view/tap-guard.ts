/**
 * Catches taps that were meant for a web page when something opens above the page, or when the page closes. A page can
 * make people tap quickly in one place, and then open a question there: the next tap would answer it.
 */

/**
 * The milliseconds for which taps are caught. They start again with each caught tap. Nobody has read a question so
 * soon.
 */
const pause = 500;

export function guardTaps(): () => void {
  const glass = document.createElement('div');
  Object.assign(glass.style, { position: 'fixed', inset: '0', zIndex: '2147483647' });
  const remove = () => glass.remove();
  let timer = setTimeout(remove, pause);
  glass.addEventListener('click', () => {
    clearTimeout(timer);
    timer = setTimeout(remove, pause);
  });
  document.body.append(glass);
  return () => {
    clearTimeout(timer);
    remove();
  };
}
