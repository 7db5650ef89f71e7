/*
 * Lists example transactions for automated market makers. Deposit, withdrawal, vote and bid use
 * the XRP/USD pool that exists beforehand, AMMCreate makes one of XRP and GLD, and AMMDelete gets
 * an emptied XRP/EUR pool from leavePool. In the expected moves, undefined is the account of a
 * pool. It issues the shares, so its share balance falls as alice's rises.
 */
import { accounts } from '../../../fixtures/accounts';
import type { Ledger } from '../../ledger';
import { send } from '../testing';
import { dollars, type Example } from './example';

const { alice, bob, bank, mint } = accounts;
/**
 * The first two flags are for withdrawals, by an amount of shares or of everything. The third is
 * for deposits of both assets.
 */
const [shares, all, twoAssets] = [0x0001_0000, 0x0002_0000, 0x0010_0000];

/** This pool exists already, and alice has all of its shares. */
const pool = { Asset: { currency: 'XRP' }, Asset2: { currency: 'USD', issuer: bank.address } };
/**
 * The ledger derives this currency code from the two assets of the pool, so it has to change along
 * with them.
 */
const code = '039C99CD9AB0B70B32ECDA51EAAE471625608EA2';
const share = (value: string) => ({ currency: code, issuer: 'rp9E3FN3gNmvePGhYnf414T2TkUuoxu8vM', value });

/** Returns all shares, so that the pool is empty. */
function leavePool(ledger: Ledger) {
  const Amount2 = { currency: 'EUR', issuer: bank.address, value: '5' };
  const own = { Asset: { currency: 'XRP' }, Asset2: { currency: 'EUR', issuer: bank.address } };
  // Whoever creates a pool gets all of its first shares, so alice alone can empty it with one
  // withdrawal.
  send(ledger, alice, { TransactionType: 'AMMCreate', Amount: '10000000', Amount2, TradingFee: 0 });
  send(ledger, alice, { TransactionType: 'AMMWithdraw', ...own, Flags: all });
  // A pool is named by its two assets, so the caller can use them as the fields of AMMDelete.
  return own;
}

/**
 * A first deposit yields the square root of the product of both amounts, with XRP in drops.
 * AMMDeposit matches this at the pool's ratio of 2 XRP to 1 USD: √(20,000,000 × 10) =
 * 14142.13562373. The withdrawal is proportional: 1414.25 / 14142.13562373 × 10 = 1.00002577 USD.
 */
export const pools: Example[] = [
  [
    'AMMCreate',
    '',
    () => {
      // These amounts give a round number of shares: √(40,000,000 × 2.5) = 10,000.
      const Amount2 = { currency: 'GLD', issuer: mint.address, value: '2.5' };
      return [alice, { Amount: '40000000', Amount2, TradingFee: 500 }];
    },
    {
      moves: [
        'alice -40 XRP',
        'alice -2.5 GLD',
        'alice +10000 031D2A869D6BE991C76762BDC4FBD5FDEC19F58E',
        'undefined +40 XRP',
        'undefined +2.5 GLD',
        'undefined -10000 031D2A869D6BE991C76762BDC4FBD5FDEC19F58E',
      ],
      entries: ['+AMM', '+AccountRoot', '+RippleState', '+RippleState'],
    },
  ],
  [
    'AMMDeposit',
    '',
    () => [alice, { ...pool, Amount: '20000000', Amount2: dollars('10'), Flags: twoAssets }],
    {
      moves: [
        'alice -20 XRP',
        'alice -10 USD',
        `alice +14142.13562373 ${code}`,
        'undefined +20 XRP',
        'undefined +10 USD',
        `undefined -14142.13562373 ${code}`,
      ],
    },
  ],
  [
    'AMMWithdraw',
    '',
    () => [alice, { ...pool, LPTokenIn: share('1414.25'), Flags: shares }],
    {
      moves: [
        'alice +2.000051 XRP',
        'alice +1.00002577 USD',
        `alice -1414.25 ${code}`,
        'undefined -2.000051 XRP',
        'undefined -1.00002577 USD',
        `undefined +1414.25 ${code}`,
      ],
    },
  ],
  ['AMMVote', '', () => [alice, { ...pool, TradingFee: 250 }], {}],
  [
    'AMMBid',
    '',
    () => {
      const AuthAccounts = [{ AuthAccount: { Account: bob.address } }];
      // The slot costs alice only the minimum of 25 shares, which go back to the pool.
      return [alice, { ...pool, BidMin: share('25'), BidMax: share('50'), AuthAccounts }];
    },
    { moves: [`alice -25 ${code}`, `undefined +25 ${code}`] },
  ],
  ['AMMDelete', '', (ledger) => [bob, leavePool(ledger)], { entries: ['-AMM', '-AccountRoot'] }],
];
