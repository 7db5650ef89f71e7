/**
 * Asks the backend once more after a failure, as nodes are asked again. Only for calls that change nothing. A question
 * that has got lost needs no such help, because `BackendPresence` repeats it.
 */
import { growingPause } from '#/platform/growing-pause';

/** `isFinal` tells for which failures another attempt is useless. */
export async function askTwice<Answer>(
  ask: () => Promise<Answer>,
  isFinal: (failure: unknown) => boolean = () => false,
): Promise<Answer> {
  try {
    return await ask();
  } catch (failure) {
    if (isFinal(failure)) throw failure;
    await new Promise((resolve) => setTimeout(resolve, growingPause(1)));
    return ask();
  }
}
