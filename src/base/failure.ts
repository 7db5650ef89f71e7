/**
 * What people read about a failure. The log has the rest.
 */
import { ErrorMessages } from './constants/error-messages';
import { LoggerService } from './logger';

/** The language's own errors, a failed fetch among them, and answers quoted as JSON say nothing to people. */
const isTechnical = (failure: unknown, text: string) =>
  failure instanceof TypeError ||
  failure instanceof SyntaxError ||
  failure instanceof RangeError ||
  failure instanceof ReferenceError ||
  /[{}]/.test(text);

/** Always a sentence. */
export function describeFailure(failure: unknown): string {
  const text = LoggerService.normalizeError(failure);
  return isTechnical(failure, text) ? ErrorMessages.default : text;
}
