/*
 * Shows one example for each of four transaction types of multi-purpose tokens. Those that need an
 * existing token call issue, which creates a fresh one from mint and hands over its ID, so none
 * relies on the token of another example.
 */
import { accounts } from '../../../fixtures/accounts';
import type { Ledger } from '../../ledger';
import { textHex } from '../../seed/things';
import { validate } from '../testing';
import type { Example } from './example';

const { bob, mint } = accounts;
const [canLock, canTransfer, lock] = [2, 32, 1];

/**
 * The token must allow locking, or MPTokenIssuanceSet would fail with tecNO_PERMISSION. Its ID
 * contains the sequence number of the transaction, so it is read from the metadata.
 */
const issue = (ledger: Ledger) => {
  const draft = { TransactionType: 'MPTokenIssuanceCreate', Flags: canLock };
  return { MPTokenIssuanceID: String(validate(ledger, mint, draft).meta.mpt_issuance_id) };
};

export const multiPurposeTokens: Example[] = [
  [
    'MPTokenIssuanceCreate',
    '',
    () => {
      // A scale of 2 makes the maximum 500.00 units. The fee of 314 hundred-thousandths (0.314 %)
      // is accepted only together with canTransfer.
      const terms = { AssetScale: 2, MaximumAmount: '50000', TransferFee: 314, MPTokenMetadata: textHex('Seats') };
      return [mint, { ...terms, Flags: canTransfer }];
    },
    { entries: ['+MPTokenIssuance'] },
  ],
  ['MPTokenIssuanceSet', '', (ledger) => [mint, { ...issue(ledger), Flags: lock }], {}],
  ['MPTokenIssuanceDestroy', '', (ledger) => [mint, issue(ledger)], { entries: ['-MPTokenIssuance'] }],
  ['MPTokenAuthorize', '', (ledger) => [bob, issue(ledger)], { entries: ['+MPToken'] }],
];
