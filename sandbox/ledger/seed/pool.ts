/**
 * Makes a pool of two assets. All of its shares belong to alice. The entries are written directly, without
 * transactions.
 */
import { accounts } from '../../fixtures/accounts';
import { type Asset, amountOf, decimal, native, type TokenAmount } from '../amounts';
import { move } from '../funds';
import { accountKey, ammKey } from '../keys';
import type { Ledger } from '../ledger';
import { poolAccountFlags } from '../transactions/pools';
import { View } from '../view';

const account = 'rp9E3FN3gNmvePGhYnf414T2TkUuoxu8vM';
const { genesis, bank, alice } = accounts;
const dollars = { currency: 'USD', issuer: bank.address };
const share: Asset = { currency: '039C99CD9AB0B70B32ECDA51EAAE471625608EA2', issuer: account };

/**
 * Changes are collected in a view and reach the entries of the ledger only with `keep` at the end.
 */
export function foundPool({ entries, network }: Ledger): void {
  const view = new View(entries);
  const AMMID = ammKey(native, dollars);
  view.set(accountKey(account), {
    LedgerEntryType: 'AccountRoot',
    Account: account,
    AMMID,
    Balance: '0',
    Flags: poolAccountFlags,
    OwnerCount: 0,
    Sequence: 0,
  });
  // 200 units against 100 dollars give a price of 0.5, the same as in the order book.
  move(view, native, genesis.address, account, decimal('200000000'));
  move(view, dollars, bank.address, account, decimal('100'));
  // The first shares are the square root of the product of both amounts, in drops: 200000000 × 100
  // = 2e10, whose root is 141421.356. `LPTokenBalance` below must state the same number, as alice
  // holds all shares.
  move(view, share, account, alice.address, decimal('141421.3562373095'));
  view.set(AMMID, {
    LedgerEntryType: 'AMM',
    Account: account,
    Asset: { currency: network.asset },
    Asset2: dollars,
    Flags: 0,
    LPTokenBalance: amountOf(share, decimal('141421.3562373095')) as TokenAmount,
    OwnerNode: '0',
    TradingFee: 600,
  });
  view.keep();
}
