import { ErrorMessages } from './constants/error-messages';

/**
 * Resolves like `answer`, unless that takes longer than the given seconds. In that case, it rejects with the reason.
 * What the answer comes from goes on, because a late answer may still be of use. Requests to the backend end by
 * themselves when others need their connection.
 */
export async function within<T>(seconds: number, answer: Promise<T>, reason: string): Promise<T> {
  let timer: ReturnType<typeof setTimeout> | undefined;
  const tooLate = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new Error(reason)), seconds * 1000);
  });
  return Promise.race([answer, tooLate]).finally(() => clearTimeout(timer));
}

/** The seconds after which people who need an answer should learn that there is none. */
export const LONGEST_WAIT = 20;

/** For answers that people need. */
export const needed = <T>(answer: Promise<T>): Promise<T> => within(LONGEST_WAIT, answer, ErrorMessages.timeout);

/** For answers that only help or advise. After 5 seconds people go on without them. */
export const helpful = <T>(answer: Promise<T>): Promise<T> => within(5, answer, ErrorMessages.timeout);
