/**
 * Keeps presses and keys from a new question until people have had time to see it. The style sheet begins this time with
 * an animation.
 */
import styles from './shell.module.css';

/** The milliseconds without a press or a key after which people have surely noticed what is new. */
export const lull = 800;

/**
 * The milliseconds that a new question waits if people press one thing after another, such as the digits of a passcode.
 * They go on for a moment.
 */
const longWait = 1000;

/**
 * People whose presses follow each other within these milliseconds don't look at what they press. Those who press a
 * button again because it hasn't reacted take longer.
 */
const haste = 350;

/** The presses and keys that have followed each other without a pause: the times of the first and the last of them. */
let row = { first: 0, last: Number.NEGATIVE_INFINITY, length: 0 };

export function rememberPress(time: number): void {
  const isNew = time - row.last >= lull;
  row = isNew ? { first: time, last: time, length: 1 } : { ...row, last: time, length: row.length + 1 };
}

const isRecent = () => performance.now() - row.last < lull;

/** Returns `true` if people press one thing after another. */
const isInRow = () => isRecent() && row.length > 1;

/** Returns `true` if people have just pressed once, as far as the app knows. Web pages may hide further presses. */
export const isAfterOnePress = (): boolean => isRecent() && !isInRow();

/**
 * Returns `false` if people have had time to see all questions. Otherwise, the last press or key must have no effect. A
 * question waits longer if people were already pressing one thing after another when it came. Above a web page they may
 * have been, because the page can hide their presses.
 */
export function holdBack(): boolean {
  // These animations keep presses from a new question.
  const waits = document
    .getAnimations()
    .filter((one) => one instanceof CSSAnimation && one.animationName === styles.unread);
  for (const { effect, currentTime } of waits) {
    const age = Number(currentTime);
    const isInterruption = isInRow() && row.first < row.last - age;
    if (!isInterruption && !document.querySelector('iframe')) continue;
    effect?.updateTiming({ duration: Math.max(longWait, age + haste) });
  }
  return waits.length > 0;
}

/** Starts to look at how people press when a new question comes. Call it only once. */
export function followQuestions(): void {
  document.addEventListener('animationstart', ({ animationName }) => {
    if (animationName === styles.unread) holdBack();
  });
}
