/**
 * Asks the backend once more after a failure or a long silence, as nodes are asked again. Only for calls that change
 * nothing.
 */
import { growingPause } from '#/platform/growing-pause';

/** In milliseconds. After this time, the answer has probably got lost. */
const patience = 8000;

const wait = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds));

/** The first answer counts. `isFinal` tells for which failures another attempt is useless. */
export async function askTwice<Answer>(
  ask: () => Promise<Answer>,
  isFinal: (failure: unknown) => boolean = () => false,
): Promise<Answer> {
  const first = ask();
  const isSettled = first.then(() => true, isFinal);
  if (await Promise.race([isSettled, wait(patience)])) return first;
  const second = wait(growingPause(1)).then(ask);
  return Promise.any([first, second]).catch(({ errors }: AggregateError) => {
    throw errors[1];
  });
}
