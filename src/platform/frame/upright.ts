/**
 * Covers the app while its window on a phone is wider than high: the phone is turned to its side, or has little room for
 * the app beside another one. The app is made for an upright screen, and measures it only once.
 */
const turned = matchMedia('(orientation: landscape) and (max-height: 500px) and (pointer: coarse)');

export const isTurned = () => turned.matches;

/** Covers the page whenever its window is wider than high. Resolves when there is room for the app. */
export function keepUpright(): Promise<void> {
  const cover = document.createElement('div');
  cover.className = 'notice';
  cover.setAttribute('role', 'alert');
  return new Promise((resolve) => {
    const look = () => {
      // Not every browser tells how the phone is held.
      const isUpright = (screen as Partial<Screen>).orientation?.type.startsWith('portrait');
      cover.textContent = isUpright ? 'Kelvo needs more room. Make its window higher.' : 'Turn your phone upright';
      if (turned.matches) document.body.append(cover);
      else {
        cover.remove();
        resolve();
      }
    };
    window.addEventListener('resize', look);
    look();
  });
}
