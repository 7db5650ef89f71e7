/**
 * Transactions that only networks with hooks have, except those for their tokens.
 */
import { Localize } from '#/base/localize';
import { type Explanation, line } from '#/ledger/model/explanation';
import { AccountID, Blob, Hash256 } from '#/ledger/model/fields';
import { transaction } from '#/ledger/model/transaction';
import type { ClaimRewardStatus } from '#/ledger/model/types';

const OPT_OUT = 1;

export class ClaimReward extends transaction('ClaimReward', { Issuer: AccountID }) {
  /**
   * Tests the bit and not the whole number: `Flags` of 1 or 3 gives 'OptOut', 0 or 2 gives
   * 'OptIn'. If `Flags` is missing, `Number` makes it NaN, which counts as 0 in a bitwise test, so
   * the result is 'OptIn'.
   */
  get ClaimStatus(): ClaimRewardStatus {
    return Number(this._tx.Flags) & OPT_OUT ? 'OptOut' : 'OptIn';
  }
}

export const ClaimRewardInfo: Explanation<ClaimReward> = {
  label: ({ ClaimStatus }) => Localize.t(ClaimStatus === 'OptOut' ? 'events.claimRewardOptOut' : 'events.claimReward'),
  // The second line names the account that opts out. After an opt-in its place holds `undefined`,
  // so the position of the first line doesn't change.
  lines: ({ Account: address, ClaimStatus }) => [
    line('events.claimRewardExplain'),
    ClaimStatus === 'OptOut' ? line('events.claimRewardExplainOptOut', { address }) : undefined,
  ],
};

export class Invoke extends transaction('Invoke', { Blob, Destination: AccountID, InvoiceID: Hash256 }) {}

export const InvokeInfo: Explanation<Invoke> = {
  label: 'events.invoke',
  lines: ({ Account: address, Destination: destination, InvoiceID: invoiceId }) => [
    line('events.invokeInitiatorExplain', { address }),
    line('events.theTransactionHasADestination', { destination }),
    line('events.theTransactionHasAInvoiceId', { invoiceId }),
  ],
  // The other party is the destination, which is `undefined` if the transaction doesn't name one.
  end: ({ Destination }) => ({ address: Destination }),
};

export class Import extends transaction('Import', { Blob, Issuer: AccountID, Destination: AccountID }) {}

export const ImportInfo: Explanation<Import> = {
  label: 'events.import',
  lines: ({ Issuer: issuer }) => [line('events.importTransactionExplain'), line('events.theIssuerIs', { issuer })],
};
