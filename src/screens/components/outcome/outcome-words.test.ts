/*
 * Checks that `explainOutcome` quotes the hook that refused a payment, not those that accepted
 * before it or ran after it.
 */
import { expect, test } from 'vitest';
import { HexEncoding } from '#/base/strings';
import { TransactionFactory } from '#/ledger/model/factory';
import { explainOutcome } from './outcome-words';

/**
 * The words are stored as hex, because `explainOutcome` decodes them.
 */
const ran = (HookResult: number, words: string) => ({
  HookExecution: { HookResult, HookReturnString: HexEncoding.toHex(words) },
});
/**
 * At 190 characters, it is long enough to show whether the end of a reason survives.
 */
const reason = `${'This account only accepts payments from its customers. '.repeat(3)}Please write to us first.`;

test.each([
  ['the one that refused it', [ran(3, 'Welcome'), ran(2, reason), ran(3, 'Goodbye')], `“${reason}”`],
  ['one that has failed itself', [ran(3, 'Welcome'), ran(1, 'Out of memory')], '“Out of memory”'],
  ['one without words', [ran(2, '')], 'account.'],
])('a refusal by several hooks is explained by %s', (_, HookExecutions, words) => {
  const transaction = TransactionFactory.getTransaction({ TransactionType: 'Payment' });
  transaction._meta = { HookExecutions };
  // Only the end is compared, because the translation supplies the words before it.
  const said = explainOutcome({ kind: 'failed', code: 'tecHOOK_REJECTED' }, transaction).trim();
  expect(said.endsWith(words)).toBe(true);
});
