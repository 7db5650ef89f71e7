/**
 * Covers the app while the phone is turned to its side. The app is made for an upright screen, and measures it only
 * once.
 */
const turned = matchMedia('(orientation: landscape) and (max-height: 500px) and (pointer: coarse)');

export const isTurned = () => turned.matches;

/** Covers the page whenever the phone is turned. Resolves when the phone is upright. */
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
