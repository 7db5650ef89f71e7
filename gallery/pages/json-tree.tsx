/*
 * Shows JsonTree with an object, folded and open, and with an array.
 */
import { JsonTree } from '#/ui/kit';
import type { Examples } from '../show-examples';

/**
 * Mixes nesting, an array, a boolean and null. Fee is a string and Sequence a number, so the two
 * can be compared.
 */
const transaction = {
  TransactionType: 'SetHook',
  Account: 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh',
  Fee: '12',
  Sequence: 65,
  Amount: { currency: 'USD', issuer: 'rvYAfWj5gh67oV6fW32ZzP3Aw4Eubs59B', value: '1' },
  SigningPubKey: '0330E7FC9D56BB25D6893BA3F317AE5BCF33B3291BD63DB32654A313222F7FD020',
  Memos: [{ Memo: { MemoData: '48656C6C6F' } }],
  flags: { isOpen: true, none: null },
};

export const examples: Examples = {
  'A transaction': () => <JsonTree data={transaction} />,
  'All of it open': () => <JsonTree data={transaction} isOpen />,
  'An array': () => <JsonTree data={[1, 'two', [3, 4, 5]]} />,
};
