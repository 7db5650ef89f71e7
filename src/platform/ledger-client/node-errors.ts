/**
 * The meaning of the errors that nodes send.
 */

const missing = ['actNotFound', 'dstActNotFound', 'srcActNotFound', 'entryNotFound', 'objectNotFound', 'txnNotFound'];

/** Such as "invalidParams", "actMalformed" and "unknownCmd". */
const wrong =
  /^(bad|invalid|json|malformed|missing|unknown)[A-Z_]|Malformed$|^(forbidden|noPermission|notEnabled|notImpl|notSupported)$/;

/**
 * "missing": what was asked for doesn't exist. "wrong": another attempt is useless. "passing": a temporary problem;
 * unknown errors count as one, too.
 */
export function kindOf(error: string): 'missing' | 'wrong' | 'passing' {
  if (missing.includes(error)) return 'missing';
  return wrong.test(error) ? 'wrong' : 'passing';
}
