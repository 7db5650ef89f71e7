/**
 * Covers the app while its window on a phone is too low: the phone is turned to its side, or shares its screen with
 * another app. The app is made for an upright screen, and measures it only once.
 */
const turned = matchMedia('(orientation: landscape) and (max-height: 500px) and (pointer: coarse)');
const isPhone = matchMedia('(pointer: coarse)');

/** The part of its first height that the app needs. In a lower window, people can't reach the lower end of sheets. */
const needed = 0.85;
/** The height of the window when the app was measured. */
let first = 0;

export const isTurned = () => turned.matches;

/** Some browsers make the window lower for their keyboard. */
const isTyping = () => document.activeElement?.matches('input:not([inputmode="none"]), textarea') ?? false;

const isTooLow = () => turned.matches || (isPhone.matches && window.innerHeight < needed * first && !isTyping());

const advice = () => {
  const { orientation } = screen as Partial<Screen>;
  const isUpright = !turned.matches || orientation?.type.startsWith('portrait');
  return isUpright ? 'Kelvo needs more room. Make its window higher.' : 'Turn your phone upright';
};

/** Covers the page whenever its window is too low. Resolves when there is room for the app. */
export function keepUpright(): Promise<void> {
  const cover = document.createElement('div');
  cover.className = 'notice';
  cover.setAttribute('role', 'alert');
  return new Promise((resolve) => {
    const look = () => {
      if (isTooLow()) {
        cover.textContent = advice();
        document.body.append(cover);
        return;
      }
      cover.remove();
      first ||= window.innerHeight;
      resolve();
    };
    window.addEventListener('resize', look);
    look();
  });
}
