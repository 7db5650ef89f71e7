/**
 * Four bytes that stand before everything that is hashed or signed. They differ for each kind of value, so that the
 * signature of one kind can't be used for another.
 */
const prefix = (letters: string) => Uint8Array.from([...letters].map((letter) => letter.charCodeAt(0)).concat(0));

export const HashPrefix = {
  transactionID: prefix('TXN'),
  transaction: prefix('SND'),
  accountStateEntry: prefix('MLN'),
  innerNode: prefix('MIN'),
  ledgerHeader: prefix('LWR'),
  transactionSig: prefix('STX'),
  transactionMultiSig: prefix('SMT'),
  validation: prefix('VAL'),
  proposal: prefix('PRP'),
  paymentChannelClaim: prefix('CLM'),
};
