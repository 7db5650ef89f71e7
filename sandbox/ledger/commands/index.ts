/**
 * All commands that a node knows.
 */
import { accountInfo } from './account-info';
import { accountObjects } from './account-objects';
import { accountLines, accountNFTs, gatewayBalances } from './account-tokens';
import type { Command } from './command';
import { ledger, ledgerData } from './ledger-data';
import { ledgerEntry } from './ledger-entry';
import { pathFind, ripplePathFind } from './path-find';
import { fee, ping, serverDefinitions, serverInfo } from './server';
import { subscribe, unsubscribe } from './subscriptions';
import { ammInfo, bookOffers } from './trading';
import { accountTx, submit, tx } from './transactions';

export const commands: Record<string, Command | undefined> = {
  account_info: accountInfo,
  account_lines: accountLines,
  account_nfts: accountNFTs,
  account_objects: accountObjects,
  account_tx: accountTx,
  amm_info: ammInfo,
  book_offers: bookOffers,
  fee,
  gateway_balances: gatewayBalances,
  ledger,
  ledger_data: ledgerData,
  ledger_entry: ledgerEntry,
  path_find: pathFind,
  ping,
  ripple_path_find: ripplePathFind,
  server_definitions: serverDefinitions,
  server_info: serverInfo,
  submit,
  subscribe,
  tx,
  unsubscribe,
};
