/**
 * Makes a ledger with the known accounts. Nearly all of its content comes from transactions that their keys have
 * signed. They are spread over the last weeks.
 */
import { accounts, type KnownAccount } from '../../fixtures/accounts';
import { Ledger } from '../ledger';
import type { NetworkRules } from '../network-rules';
import type { Result } from '../results';
import { type Draft, signFor } from '../signer';
import { fillBooks } from './books';
import { endThings, tradeNFTokens, tradeURITokens } from './history';
import { openAccounts } from './open-accounts';
import { foundPool } from './pool';
import { tellStory } from './story';
import { day, openThings } from './things';

export interface Seeder {
  ledger: Ledger;
  /** The time at which the seeding ends, in seconds since 2000. */
  now: number;
  /**
   * Sends a transaction, and returns the number by which the ledger identifies what it makes. `expected` is the result,
   * because some transactions must fail.
   */
  send(account: KnownAccount, draft: Draft, expected?: Result): number;
}

/**
 * The number of ledgers without transactions. An account can only be deleted when it is more than 255 ledgers old, and
 * one ledger more for each transaction that it has sent.
 */
const emptyLedgers = 500;

export function seed(network: NetworkRules, now: number): Ledger {
  const ledger = new Ledger(network, now - 60 * day);
  ledger.found(accounts.genesis.address);
  const seeder: Seeder = {
    ledger,
    now,
    send({ address, seed = '' }, draft, expected = 'tesSUCCESS') {
      const number = draft.TicketSequence ?? ledger.nextSequence(address);
      const { result } = ledger.submit(signFor(ledger, seed, draft));
      if (result !== expected) throw new Error(`${draft.TransactionType} of the seeds: ${result}`);
      return number;
    },
  };

  openAccounts(seeder);
  ledger.close(now - 59 * day);
  for (let count = 0; count < emptyLedgers; count++) ledger.close(now - 58 * day);
  fillBooks(seeder);
  if (!network.hasHooks) foundPool(ledger);
  ledger.close(now - 57 * day);
  openThings(seeder);
  ledger.close(now - 56 * day);
  endThings(seeder);
  if (network.hasHooks) tradeURITokens(seeder);
  else tradeNFTokens(seeder);
  ledger.close(now - 55 * day);
  tellStory(seeder);
  ledger.close(now);
  return ledger;
}
