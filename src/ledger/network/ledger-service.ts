/**
 * The app's requests to the ledger, and the submission of signed transactions.
 *
 * Simple requests return the node's answer, including errors such as "not found". The method `ask` of the network
 * service describes which errors reject.
 */

import { EventEmitter } from 'eventemitter3';
import { NetworkConfig } from '#/base/constants';
import { DROPS_PER_UNIT } from '#/base/drops';
import type { NetworkType } from '#/base/enums';
import { describeFailure } from '#/base/failure';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { numberOf, recordOf } from '#/base/unknown';
import { computeBinaryTransactionHash } from '#/ledger/account/combine';
import { BigNumber, parseDecimal } from '#/platform/decimal';
import type { Message, SendOptions } from '#/platform/ledger-client';
import type { TokenId } from '#/storage/models/currency';
import { readAccountFlags } from './account-flags';
import { resultIn, withEachLedger } from './ledger-result';
import { NetworkService } from './network-service';
import { objectsOf, PAGE, pagesOf } from './pages';
import { errorOf, type Reply } from './reply';
import { type Departure, submitBlob } from './submission';
import type { Verdict } from './submit-verdict';
import { debtsOn, type LineRecord, type ObligationRecord, obligationsOf, ownLineOf } from './trust-line-record';

export interface SubmittedTo {
  /** The number with which the ledger identifies its network. */
  id: number;
  node: string;
  type: NetworkType;
  key: string;
}

export interface SubmitResult {
  /** For "accepted" and "unknown", `verifyTransaction` finds the final result. */
  outcome: Verdict;
  /** `true` if the node has accepted the transaction. */
  success: boolean;
  /** The code of the node, or "telFAILED" if there was no answer. */
  engineResult: string;
  message: string;
  hash: string;
  network?: SubmittedTo;
}

export interface Verification {
  /**
   * "unconfirmed" means that no validated ledger has the transaction yet. It may still succeed, so it must not be paid
   * again.
   */
  outcome: 'succeeded' | 'failed' | 'unconfirmed';
  success: boolean;
  /** The transaction in the validated ledger, with `meta`. */
  transaction?: Reply;
}

/** What the trust lines of an account say about it. */
interface AccountLines {
  own: LineRecord[];
  issued: ObligationRecord[];
  /** The number of all lines, including those that only matter to the other side. */
  count: number;
}

interface Events {
  /** Emitted before each submission. `hash` is empty if the caller gave none. */
  submitTransaction: [txBlob: string, hash: string, network: SubmittedTo];
}

class LedgerQueries extends EventEmitter<Events> {
  private readonly logger = LoggerService.createLogger('Ledger');
  /** The questions about accounts that are being asked at this moment. */
  private readonly accountInfos = new Map<string, Promise<Reply>>();

  /** Looks in the validated ledger, unless `params` names another one. */
  getLedgerEntry(params?: Message): Promise<Reply> {
    return NetworkService.ask({ command: 'ledger_entry', ledger_index: 'validated', ...params });
  }

  /** Some nodes refuse this request for an unknown time, so it isn't repeated. */
  getGatewayBalances(account: string): Promise<Reply> {
    const request = { command: 'gateway_balances', account, strict: true, ledger_index: 'validated' };
    return NetworkService.ask(request, () => false);
  }

  /** Several checks of the same moment share one answer. Later ones get a newer one. */
  getAccountInfo(account: string, sending?: SendOptions): Promise<Reply> {
    if (sending) return this.askAccountInfo(account, sending);
    const key = `${account} ${NetworkService.network?.key}`;
    const asked = this.accountInfos.get(key) ?? this.askAccountInfo(account);
    this.accountInfos.set(key, asked);
    const forget = () => void this.accountInfos.delete(key);
    setTimeout(forget);
    asked.then(forget, forget);
    return asked;
  }

  private async askAccountInfo(account: string, sending?: SendOptions): Promise<Reply> {
    const request = { command: 'account_info', account, ledger_index: 'validated', signer_lists: false };
    const reply = await NetworkService.ask(request, undefined, sending);
    const bits = numberOf(recordOf(reply.account_data).Flags);
    return bits === undefined ? reply : { account_flags: readAccountFlags(bits), ...reply };
  }

  /** Returns one page. */
  getAccountObjects(account: string, options?: Message): Promise<Reply> {
    const request = { command: 'account_objects', account, ledger_index: 'validated', limit: PAGE };
    return NetworkService.ask({ ...request, ...options });
  }

  getTransaction(hash: string): Promise<Reply> {
    return NetworkService.ask({ command: 'tx', transaction: hash, binary: false });
  }

  /**
   * Returns one page, the latest transactions first. `marker` comes from the page before. `newest` is the newest ledger
   * whose transactions are wanted.
   */
  getTransactions(account: string, marker?: unknown, limit = PAGE, newest?: number): Promise<Reply> {
    const place = { ...(marker ? { marker } : {}), ...(newest ? { ledger_index_max: newest } : {}) };
    return NetworkService.ask({ command: 'account_tx', account, limit, binary: false, ...place });
  }

  getAMMInfo(account: string, sending?: SendOptions): Promise<Reply> {
    return NetworkService.ask({ command: 'amm_info', amm_account: account }, undefined, sending);
  }

  getLedgerData(marker?: string, limit = 50): Promise<Reply> {
    return NetworkService.ask({ command: 'ledger_data', limit, ...(marker ? { marker } : {}) });
  }

  getServerInfo(): Promise<Reply> {
    return NetworkService.ask({ command: 'server_info' });
  }

  /** `Fee` is in drops. If `LastLedger` is 0, no ledger is known. */
  getLedgerStatus(): { Fee: number; LastLedger: number } {
    const { fee, ledger } = NetworkService.connection?.getState() ?? {};
    return fee?.avg && ledger
      ? { Fee: fee.avg, LastLedger: ledger.last }
      : { Fee: NetworkConfig.netFee, LastLedger: 0 };
  }

  /** `true` if the node is late, or tells ledgers that can't exist yet. It would be unknown when a signature expires. */
  isBehind(): boolean {
    return NetworkService.connection?.getState().ledger.isBehind ?? false;
  }

  /**
   * Resolves when the app is connected to a node, because each node first sends its last ledger. Rejects like other
   * requests.
   */
  async whenLastLedgerIsKnown(): Promise<void> {
    while (this.getLedgerStatus().LastLedger === 0) await NetworkService.send({ command: 'ping' });
  }

  /** Returns URI tokens on networks that have them, and NFTs on the others. Rejects unless all could be loaded. */
  async getAccountNFTs(account: string): Promise<Message[]> {
    // On the first visit to a network, they may not have arrived yet.
    await NetworkService.loadFeatures();
    const hasURITokens = NetworkService.getNetwork().isFeatureEnabled('URIToken');
    return hasURITokens ? this.getAccountURITokens(account) : this.getAccountNFTokens(account);
  }

  getAccountNFTokens(account: string): Promise<Message[]> {
    return pagesOf({ command: 'account_nfts', account, limit: PAGE }, 'account_nfts');
  }

  getAccountURITokens(account: string): Promise<Message[]> {
    return objectsOf(account, { type: 'uri_token' });
  }

  /** Returns the objects because of which the account can't be deleted. Rejects unless all could be loaded. */
  getAccountBlockerObjects(account: string): Promise<Message[]> {
    return objectsOf(account, { deletion_blockers_only: true }).catch((cause) => {
      this.logger.error('Unable to get account blocker objects', cause);
      throw new Error(Localize.t('account.unableToCheckAccountObjects'), { cause });
    });
  }

  /**
   * Returns the account's trust lines and what it has issued. Rejects unless all could be loaded, because a part would
   * replace the complete stored list.
   */
  async getFilteredAccountLines(account: string, sending?: SendOptions): Promise<AccountLines> {
    // Issuers have thousands of lines. This is the largest page that nodes return.
    const entries = await objectsOf(account, { type: 'state', limit: 400 }, sending);
    return {
      own: entries.flatMap((entry) => ownLineOf(entry, account) ?? []),
      issued: obligationsOf(debtsOn(entries, account), account),
      count: entries.length,
    };
  }

  /**
   * Returns the account's trust line for a token, or `undefined` if it has none. Rejects if the node doesn't answer.
   */
  async getFilteredAccountLine(account: string, { issuer, currency }: TokenId): Promise<LineRecord | undefined> {
    // An account can't have a trust line to itself, and nodes refuse the request.
    if (issuer === account) return undefined;
    const reply = await this.getLedgerEntry({ ripple_state: { accounts: [account, issuer], currency } });
    return 'error' in reply ? undefined : ownLineOf(reply.node, account);
  }

  /** Returns the issuer's fee in percent, or `undefined` if there is none. */
  async getAccountTransferRate(issuer: string): Promise<number | undefined> {
    try {
      const { TransferRate } = accountRootOf(await this.getAccountInfo(issuer));
      const rate = numberOf(TransferRate);
      return rate ? new BigNumber(rate).div(10_000_000).minus(100).toNumber() : undefined;
    } catch (cause) {
      this.logger.error('getAccountTransferRate', cause);
      const text = 'Unable to fetch account transfer rate, please check session logs for more info!';
      throw new Error(text, { cause });
    }
  }

  /**
   * Returns how much the account can spend: a decimal text in units of the native asset. `released` is the number of its
   * objects that the transaction removes first, so that their reserves can be spent, too.
   */
  async getAccountAvailableBalance(account: string, released = 0): Promise<string> {
    try {
      const { Balance, OwnerCount } = accountRootOf(await this.getAccountInfo(account));
      const balance = parseDecimal(Balance);
      const owned = numberOf(OwnerCount);
      if (!balance || owned === undefined) throw new Error('The node told no balance.');
      const { BaseReserve, OwnerReserve } = NetworkService.getNetworkReserve();
      const reserve = new BigNumber(OwnerReserve).times(owned - released).plus(BaseReserve);
      const available = balance.div(DROPS_PER_UNIT).minus(reserve).decimalPlaces(8, BigNumber.ROUND_HALF_UP);
      return available.isNegative() ? '0' : available.toFixed();
    } catch (cause) {
      this.logger.error('getAccountAvailableBalance', cause);
      throw new Error('Unable to fetch account balance, please check session logs for more info!', { cause });
    }
  }

  /**
   * Returns the sequence number for the account's next transaction. An error of the node rejects with its code, such as
   * "actNotFound".
   */
  async getAccountSequence(account: string): Promise<number> {
    const text = 'Unable to fetch account sequence, please check session logs for more info!';
    const reply = await this.getAccountInfo(account).catch((cause) => {
      this.logger.error('getAccountSequence', cause);
      throw new Error(text, { cause });
    });
    const sequence = numberOf(accountRootOf(reply).Sequence);
    if (sequence === undefined) throw new Error(text);
    return sequence;
  }

  /** Never rejects. "refused" is certain: no ledger has the transaction, and no other node has received it. */
  async submitTransaction(
    txBlob: string,
    hash = '',
    failHard = false,
    departure: Departure = {},
  ): Promise<SubmitResult> {
    let id = hash;
    try {
      id ||= computeBinaryTransactionHash(txBlob);
      const { networkKey: key, networkId, node, type } = NetworkService.getConnectionDetails();
      const network = { id: networkId, node, type, key };
      this.emit('submitTransaction', txBlob, hash, network);
      const answer = await submitBlob(txBlob, id, failHard, departure);
      return { hash: id, network, success: answer.outcome === 'accepted', ...answer };
    } catch (failure) {
      return unsent(failure, id);
    }
  }

  /** Searches for the transaction as long as `withEachLedger` does. Never rejects. */
  async verifyTransaction(hash: string, patience?: number): Promise<Verification> {
    const transaction = await withEachLedger(
      async () => {
        const reply = await this.getTransaction(hash);
        return resultIn(reply) ? reply : undefined;
      },
      { patience },
    );
    if (!transaction) return { outcome: 'unconfirmed', success: false };
    const success = resultIn(transaction) === 'tesSUCCESS';
    return { outcome: success ? 'succeeded' : 'failed', success, transaction };
  }
}

/** The result of a submission that has reached no node. */
export const unsent = (failure: unknown, hash = ''): SubmitResult => ({
  hash,
  outcome: 'refused',
  success: false,
  engineResult: 'telFAILED',
  message: describeFailure(failure),
});

/** Returns the ledger's entry of the account itself. */
function accountRootOf(reply: Reply): Message {
  const failure = errorOf(reply);
  if (failure) throw new Error(failure);
  return recordOf(reply.account_data);
}

export const LedgerService = new LedgerQueries();
