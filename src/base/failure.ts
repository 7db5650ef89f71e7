/**
 * Error messages for people. The log has the details.
 */
import { ErrorMessages } from './constants/error-messages';
import { LoggerService } from './logger';

/** Errors of the programming language, failed requests and quoted JSON mean nothing to people. */
const isTechnical = (failure: unknown, text: string) =>
  failure instanceof TypeError ||
  failure instanceof SyntaxError ||
  failure instanceof RangeError ||
  failure instanceof ReferenceError ||
  /[{}]/.test(text);

/** Always returns a complete sentence. */
export function describeFailure(failure: unknown): string {
  const text = LoggerService.normalizeError(failure);
  return isTechnical(failure, text) ? ErrorMessages.default : text;
}
