/**
 * Asks the backend once more after a failure or a long silence, as nodes are asked again. Only for calls that change
 * nothing.
 */
import { growingPause } from '#/platform/growing-pause';

/** In milliseconds. After this time, the answer has probably got lost. */
const patience = 8000;

const wait = (milliseconds: number) => new Promise<void>((resolve) => setTimeout(resolve, milliseconds));

/**
 * The first answer counts. `isFinal` tells for which failures another attempt is useless. Such a failure counts like an
 * answer.
 */
export async function askTwice<Answer>(
  ask: () => Promise<Answer>,
  isFinal: (failure: unknown) => boolean = () => false,
): Promise<Answer> {
  /** Resolves as soon as the question is settled, to a function that returns the answer or throws the final failure. */
  const attempt = () =>
    ask().then(
      (answer) => () => answer,
      (failure) => {
        if (!isFinal(failure)) throw failure;
        return () => {
          throw failure;
        };
      },
    );
  const first = attempt();
  const early = await Promise.race([first.catch(() => undefined), wait(patience)]);
  if (early) return early();
  const second = wait(growingPause(1)).then(attempt);
  const settled = await Promise.any([first, second]).catch(({ errors }: AggregateError) => {
    throw errors[1];
  });
  return settled();
}
