/**
 * Keeps presses and keys from a new question until people have had time to see it. The style sheet begins this time with
 * an animation.
 */
import styles from './shell.module.css';

/**
 * The milliseconds without a press or a key after which people have surely noticed what is new. Those who press one
 * thing after another, such as the digits of a passcode, go on for a moment.
 */
export const lull = 800;

/** The time of the last press, and of the one before it. */
let last = Number.NEGATIVE_INFINITY;
let before = Number.NEGATIVE_INFINITY;

export function rememberPress(time: number): void {
  [before, last] = [last, time];
}

/** Returns `true` if people press one thing after another. */
const isInRow = () => last - before < lull;

/** Returns `true` if people have just pressed once, as far as the app knows. Web pages may hide further presses. */
export const isAfterOnePress = (): boolean => !isInRow() && performance.now() - last < lull;

/**
 * Lets new questions wait until there has been no press for a while. Returns `false` if people have had time to see all
 * questions.
 */
export function awaitLull(): boolean {
  // These animations keep presses from a new question.
  const waits = document
    .getAnimations()
    .filter((one) => one instanceof CSSAnimation && one.animationName === styles.unread);
  for (const wait of waits) {
    wait.effect?.updateTiming({ duration: lull });
    wait.currentTime = 0;
  }
  return waits.length > 0;
}

/**
 * Lets a new question wait longer if people press one thing after another. Above a web page they might, because the page
 * can hide their presses. Call it only once.
 */
export function followQuestions(): void {
  document.addEventListener('animationstart', ({ animationName }) => {
    if (animationName === styles.unread && (isInRow() || document.querySelector('iframe'))) awaitLull();
  });
}
