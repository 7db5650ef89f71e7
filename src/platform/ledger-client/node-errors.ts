/**
 * What the published errors of a node mean for what was asked.
 */

const missing = ['actNotFound', 'dstActNotFound', 'srcActNotFound', 'entryNotFound', 'objectNotFound', 'txnNotFound'];

/** Such as "invalidParams", "actMalformed" and "unknownCmd". */
const wrong =
  /^(bad|invalid|json|malformed|missing|unknown)[A-Z_]|Malformed$|^(forbidden|noPermission|notEnabled|notImpl|notSupported)$/;

/** "missing": there is none. "wrong": asking again won't help. "passing": not now, as any error that isn't known. */
export function kindOf(error: string): 'missing' | 'wrong' | 'passing' {
  if (missing.includes(error)) return 'missing';
  return wrong.test(error) ? 'wrong' : 'passing';
}
