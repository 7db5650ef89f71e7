/**
 * Keeps presses and keys from a new question until people have had time to see it. The style sheet begins this time with
 * an animation.
 */
import styles from './shell.module.css';

/**
 * The milliseconds without a press after which people have surely noticed a question. Those who press one thing after
 * another, such as the digits of a passcode, go on for a moment.
 */
export const lull = 800;

export const isUnreadAnimation = (name: string) => name === styles.unread;

/** Returns the animations that keep presses from a new question. */
export const findWaits = () =>
  document.getAnimations().filter((one) => one instanceof CSSAnimation && isUnreadAnimation(one.animationName));

/** Lets the question wait until there has been no press for a while. */
export function awaitLull(waits: Animation[]): void {
  for (const wait of waits) {
    wait.effect?.updateTiming({ duration: lull });
    wait.currentTime = 0;
  }
}
