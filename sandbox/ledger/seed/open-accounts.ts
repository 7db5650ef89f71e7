/*
 * Funds every known account except genesis from genesis, changes the settings of some, then opens
 * the trust lines and issues tokens over them. The order matters: an account must exist before it
 * can sign, and the issuers must allow rippling before lines to them are made. Everything goes
 * through `send`, which throws at an unexpected result, so one wrong row stops the seeding.
 */
import { accounts, silver } from '../../fixtures/accounts';
import type { Seeder } from './index';

/** Nobody has a key for this address. */
const nobody = 'rrrrrrrrrrrrrrrrrrrrBZbvji';
/** The numbers of these settings in "AccountSet". */
const [requireTag, disallowNative, disableMaster, defaultRipple] = [1, 3, 4, 8];
/** Without this flag, people couldn't remove the trust line. */
const setNoRipple = 0x0002_0000;
const [poor, rich] = [1_000, 10_000_000];

const { genesis, bank, mint, shop, maker, alice, bob, studio, exchange, aloof, abandoned, full } = accounts;

/** The trust lines: holder, issuer, currency, limit and balance. */
const holdings = [
  [alice, bank, 'USD', '100000', '2500'],
  [alice, bank, 'EUR', '100000', '120.5'],
  [alice, mint, 'GLD', '100', '12.345678'],
  [alice, mint, silver, '1000000000', '0'],
  [bob, bank, 'USD', '100000', '800'],
  [bob, mint, 'GLD', '100', '3'],
  [studio, bank, 'USD', '1000000', '5000'],
  [shop, bank, 'USD', '1000000', '100'],
  [shop, bank, 'EUR', '1000000', '100'],
  [exchange, bank, 'USD', '1000000', '0'],
  [maker, bank, 'USD', '1000000000', '10000000'],
  [maker, bank, 'EUR', '1000000000', '10000000'],
  [full, bank, 'USD', '10', '10'],
] as const;

export function openAccounts({ send }: Seeder): void {
  for (const account of Object.values(accounts)) {
    if (account === genesis) continue;
    const units = account === maker ? rich : poor;
    send(genesis, { TransactionType: 'Payment', Destination: account.address, Amount: `${units}000000` });
  }

  // The rate is in billionths: 1.002 means that a transfer between holders costs 0.2 percent
  // extra.
  send(bank, { TransactionType: 'AccountSet', SetFlag: defaultRipple, TransferRate: 1_002_000_000 });
  send(mint, { TransactionType: 'AccountSet', SetFlag: defaultRipple });
  send(exchange, { TransactionType: 'AccountSet', SetFlag: requireTag });
  send(aloof, { TransactionType: 'AccountSet', SetFlag: disallowNative });
  send(abandoned, { TransactionType: 'SetRegularKey', RegularKey: nobody });
  // Has to follow the regular key, because the ledger refuses to disable the master key of an
  // account with no other way to sign.
  send(abandoned, { TransactionType: 'AccountSet', SetFlag: disableMaster });

  for (const [holder, issuer, currency, limit, value] of holdings) {
    const token = { currency, issuer: issuer.address };
    send(holder, { TransactionType: 'TrustSet', Flags: setNoRipple, LimitAmount: { ...token, value: limit } });
    // A payment of nothing is invalid, so such a line just stays empty.
    if (value === '0') continue;
    send(issuer, { TransactionType: 'Payment', Destination: holder.address, Amount: { ...token, value } });
  }
}
