/**
 * Takes the taps that were still meant for a web page when something came up over it, or when it was closed. A page can have
 * its user tap quickly in one place, and open a question at the right moment: the next tap would answer it.
 */

/** Milliseconds, from the last of these taps too. Nobody has read a question so soon. */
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
