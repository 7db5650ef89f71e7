/**
 * For what a slide waits for: after a while without an answer people are told, whoever owes it. The time that they take to
 * answer a question themselves doesn't count.
 */
import { Localize } from '#/base/localize';
import { Arrivals } from '#/services/links/arrivals';

export async function inTime<Result>(seconds: number, answer: Promise<Result>): Promise<Result> {
  const isThere = answer.then(() => true);
  for (let silence = 0; silence < seconds; silence = Arrivals.isAsked() ? 0 : silence + 1) {
    const second = new Promise<false>((resolve) => setTimeout(() => resolve(false), 1000));
    if (await Promise.race([isThere, second])) return answer;
  }
  throw new Error(Localize.t('payload.notSignedWithoutAnswer'));
}
