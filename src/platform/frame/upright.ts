/**
 * The app is made for an upright phone, and measures the screen only once. A turned one is covered instead.
 */
const turned = matchMedia('(orientation: landscape) and (max-height: 500px) and (pointer: coarse)');

export const isTurned = () => turned.matches;

/** Covers the page whenever the phone is turned. Settles when it is upright. */
export function keepUpright(): Promise<void> {
  const cover = document.createElement('div');
  cover.className = 'notice';
  cover.setAttribute('role', 'alert');
  cover.textContent = 'Turn your phone upright';
  return new Promise((resolve) => {
    const look = () => {
      if (turned.matches) document.body.append(cover);
      else {
        cover.remove();
        resolve();
      }
    };
    turned.addEventListener('change', look);
    look();
  });
}
