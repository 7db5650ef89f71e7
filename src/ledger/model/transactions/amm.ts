/**
 * Transactions for pools of two assets. Anybody can trade with a pool, and it belongs to those who have paid in.
 */
import type { TranslationKey } from '#/base/localize';
import type { Explanation } from '#/ledger/model/explanation';
import { Amount, AuthAccounts, Issue, TradingFee } from '#/ledger/model/fields';
import { type BaseTransaction, transaction } from '#/ledger/model/transaction';

const pool = { Asset: Issue, Asset2: Issue };

export class AMMBid extends transaction('AMMBid', { ...pool, BidMin: Amount, BidMax: Amount, AuthAccounts }) {}

export class AMMCreate extends transaction('AMMCreate', { Amount, Amount2: Amount, TradingFee }) {}

export class AMMDelete extends transaction('AMMDelete', pool) {}

export class AMMDeposit extends transaction('AMMDeposit', {
  ...pool,
  Amount,
  Amount2: Amount,
  EPrice: Amount,
  LPTokenOut: Amount,
  TradingFee,
}) {}

export class AMMVote extends transaction('AMMVote', { ...pool, TradingFee }) {}

export class AMMWithdraw extends transaction('AMMWithdraw', {
  ...pool,
  Amount,
  Amount2: Amount,
  EPrice: Amount,
  LPTokenIn: Amount,
}) {}

/** The explanation for transactions that use an existing pool. */
const withPool = (label: TranslationKey): Explanation<BaseTransaction> => ({
  label,
  end: ({ Meta }) => ({ address: Meta.parseAMMAccountID() }),
});

export const AMMBidInfo = withPool('events.ammBid');
export const AMMDepositInfo = withPool('events.ammDeposit');
export const AMMVoteInfo = withPool('events.ammVote');
export const AMMWithdrawInfo = withPool('events.ammWithdraw');
