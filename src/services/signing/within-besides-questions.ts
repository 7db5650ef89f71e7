/**
 * Limits how long people wait after a slide. If there is no answer in time, they get a message. The clock stops while
 * they answer a question themselves.
 */
import { Localize } from '#/base/localize';
import { Interruptions } from '#/services/interruptions';

export async function withinBesidesQuestions<Result>(seconds: number, answer: Promise<Result>): Promise<Result> {
  const isThere = answer.then(() => true);
  for (let silence = 0; silence < seconds; silence = Interruptions.isAsked() ? 0 : silence + 1) {
    const second = new Promise<false>((resolve) => setTimeout(() => resolve(false), 1000));
    if (await Promise.race([isThere, second])) return answer;
  }
  throw new Error(Localize.t('payload.notSignedWithoutAnswer'));
}
