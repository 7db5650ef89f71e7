/**
 * Shows a notice if opening something takes more than a moment.
 */
import { Prompt } from '#/app/dialogs';
import { Localize } from '#/base/localize';

/** Milliseconds. */
const moment = 1000;

/** The user has cancelled the waiting. */
export class GivenUp extends Error {}

/** Resolves or rejects like `work`. */
export async function whileOpening<Result>(work: Promise<Result>): Promise<Result> {
  const end = new AbortController();
  const givenUp = new Promise<never>((_, reject) => {
    const cancel = {
      text: Localize.t('global.cancel'),
      style: 'cancel' as const,
      onPress: () => reject(new GivenUp()),
    };
    const tell = () =>
      Prompt(Localize.t('global.loading'), Localize.t('global.pleaseWait'), [cancel], { until: end.signal });
    const timer = setTimeout(tell, moment);
    end.signal.addEventListener('abort', () => clearTimeout(timer));
  });
  return Promise.race([work, givenUp]).finally(() => end.abort());
}
