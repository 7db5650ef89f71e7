/**
 * Lets people use a backend that is slower than their patience. After 20 seconds, they read that there is no answer.
 * When they try again, the answer to their first question counts, too, even if it has come in the meantime.
 */
import { LONGEST_WAIT } from '#/base/within';

/** The milliseconds for which such an answer is kept. */
const lifetime = 60_000;

const questions = new Map<string, Promise<unknown>>();

/** `question` is the same text for the same question. */
export function takeLate<Answer>(question: string, ask: () => Promise<Answer>): Promise<Answer> {
  const earlier = questions.get(question) as Promise<Answer> | undefined;
  const answer = ask();
  if (earlier) return Promise.race([answer, earlier.catch(() => answer)]);
  questions.set(question, answer);
  const forget = () => void questions.delete(question);
  const late = Date.now() + LONGEST_WAIT * 1000;
  answer.then(() => (Date.now() < late ? forget() : setTimeout(forget, lifetime)), forget);
  return answer;
}
