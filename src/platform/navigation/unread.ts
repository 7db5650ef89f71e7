/**
 * Keeps presses and keys from a new question until people have had time to see it. The style sheet begins this time with
 * an animation.
 */

/** The milliseconds without a press or a key after which people have surely noticed what is new. */
export const lull = 800;

/**
 * The milliseconds that a new question waits if people press one thing after another, such as the digits of a passcode.
 * They go on for a moment.
 */
const longWait = 1000;

/**
 * The milliseconds for which nobody overlooks a question. Whoever still presses then wants to answer. Only a web page
 * below can make people press for so long without looking, because they see their presses work there.
 */
const longestWait = 3000;

/**
 * People whose presses follow each other within these milliseconds don't look at what they press. Those who press a
 * button again because it hasn't reacted take longer.
 */
const haste = 350;

/** The times of the presses and keys that have followed each other without a pause. */
let row: number[] = [];

const isRecent = (time: number) => time - (row.at(-1) ?? Number.NEGATIVE_INFINITY) < lull;

export function rememberPress(time: number): void {
  if (isRecent(time)) row.push(time);
  else row = [time];
}

/** Returns `true` if people have just pressed once, as far as the app knows. Web pages may hide further presses. */
export const isAfterOnePress = (): boolean => row.length === 1 && isRecent(performance.now());

/**
 * Returns `false` if people have had time to see all questions. Otherwise, the last press or key must have no effect. A
 * question waits longer if it has come after a press and people go on. If they were already pressing one thing after
 * another, it waits until they are no longer in haste. Above a web page they may have been, because the page can hide
 * their presses.
 */
export function holdBack(): boolean {
  // These animations keep presses from a new question.
  const waits = document.getAnimations().filter((one) => one instanceof CSSAnimation && one.animationName === 'unread');
  const now = performance.now();
  const isInRow = row.length > 1 && isRecent(now);
  const isAbovePage = document.body.querySelector('iframe') !== null;
  const longest = isAbovePage ? Number.POSITIVE_INFINITY : longestWait;
  for (const { effect, currentTime } of waits) {
    const age = Number(currentTime);
    const earlier = isInRow ? row.filter((time) => time <= now - age).length : 0;
    if (earlier > 1 || isAbovePage) {
      effect?.updateTiming({ duration: Math.min(Math.max(longWait, age + haste), longest) });
    } else if (earlier === 1) effect?.updateTiming({ duration: longWait });
  }
  return waits.length > 0;
}
