/**
 * What the app asks of the ledger, and how a signed transaction gets there.
 *
 * Plain queries give the node's answer, also an error that says that there is none; see `ask` of the network service for
 * what rejects.
 */

import { EventEmitter } from 'eventemitter3';
import { AppService, AppStateStatus } from '#/app/state/app-service';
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
import { readAccountFlags } from './account-flags';
import { NetworkService } from './network-service';
import { objectsOf, PAGE, pagesOf } from './pages';
import { codeOf, errorOf, type Reply } from './reply';
import { type Departure, submitBlob } from './submission';
import type { Verdict } from './submit-verdict';
import {
  debtsOn,
  isOwnLine,
  type LineRecord,
  type ObligationRecord,
  obligationsOf,
  RippleStateToTrustLine,
} from './trust-line-record';

export interface SubmittedTo {
  /** The ledger's own number for the network. */
  id: number;
  node: string;
  type: NetworkType;
  key: string;
}

export interface SubmitResult {
  /** "accepted" and "unknown" are for `verifyTransaction` to settle. */
  outcome: Verdict;
  /** The node has accepted it. */
  success: boolean;
  /** The node's code, or "telFAILED" when there was no answer. */
  engineResult: string;
  message: string;
  hash: string;
  network?: SubmittedTo;
}

export interface Verification {
  /** "unconfirmed": not yet seen in a validated ledger, where it may still appear. It must not be paid again. */
  outcome: 'succeeded' | 'failed' | 'unconfirmed';
  success: boolean;
  /** As the validated ledger has it, with `meta`. */
  transaction?: Reply;
}

/** All that a list of trust lines tells of an account. */
interface AccountLines {
  own: LineRecord[];
  issued: ObligationRecord[];
  /** How many lines there are, those of others with the account included. */
  count: number;
}

interface Events {
  /** Before each submission, with "" when the caller gave no hash. */
  submitTransaction: [txBlob: string, hash: string, network: SubmittedTo];
}

const VERIFY_MS = 30_000;

class LedgerQueries extends EventEmitter<Events> {
  private readonly logger = LoggerService.createLogger('Ledger');

  /** In the validated ledger, unless the parameters say otherwise. */
  getLedgerEntry(params?: Message): Promise<Reply> {
    return NetworkService.ask({ command: 'ledger_entry', ledger_index: 'validated', ...params });
  }

  /** Some nodes keep them to themselves, without saying for how long: they are asked once. */
  getGatewayBalances(account: string): Promise<Reply> {
    const request = { command: 'gateway_balances', account, strict: true, ledger_index: 'validated' };
    return NetworkService.ask(request, () => false);
  }

  async getAccountInfo(account: string, sending?: SendOptions): Promise<Reply> {
    const request = { command: 'account_info', account, ledger_index: 'validated', signer_lists: false };
    const reply = await NetworkService.ask(request, undefined, sending);
    const bits = numberOf(recordOf(reply.account_data).Flags);
    return bits === undefined ? reply : { account_flags: readAccountFlags(bits), ...reply };
  }

  /** One page. */
  getAccountObjects(account: string, options?: Message): Promise<Reply> {
    const request = { command: 'account_objects', account, ledger_index: 'validated', limit: PAGE };
    return NetworkService.ask({ ...request, ...options });
  }

  getTransaction(hash: string): Promise<Reply> {
    return NetworkService.ask({ command: 'tx', transaction: hash, binary: false });
  }

  /** One page, the latest first. The marker is that of the page before. */
  getTransactions(account: string, marker?: unknown, limit = PAGE): Promise<Reply> {
    return NetworkService.ask({ command: 'account_tx', account, limit, binary: false, ...(marker ? { marker } : {}) });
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

  /** The fee in drops. No ledger is known as long as the last one is 0. */
  getLedgerStatus(): { Fee: number; LastLedger: number } {
    const { fee, ledger } = NetworkService.connection?.getState() ?? {};
    return fee?.avg && ledger
      ? { Fee: fee.avg, LastLedger: ledger.last }
      : { Fee: NetworkConfig.netFee, LastLedger: 0 };
  }

  /** Whether the node follows its network late. Nobody could say when a signature expires. */
  isBehind(): boolean {
    return NetworkService.connection?.getState().ledger.isBehind ?? false;
  }

  /** Settles once a node is there, which tells the last ledger first of all. Rejects like any question to it. */
  async whenLastLedgerIsKnown(): Promise<void> {
    while (this.getLedgerStatus().LastLedger === 0) await NetworkService.send({ command: 'ping' });
  }

  /** URI tokens where the network has them, NFTs elsewhere. Rejects unless all of them are known. */
  getAccountNFTs(account: string): Promise<Message[]> {
    const hasURITokens = NetworkService.getNetwork().isFeatureEnabled('URIToken');
    return hasURITokens ? this.getAccountURITokens(account) : this.getAccountNFTokens(account);
  }

  getAccountNFTokens(account: string): Promise<Message[]> {
    return pagesOf({ command: 'account_nfts', account, limit: PAGE }, 'account_nfts');
  }

  getAccountURITokens(account: string): Promise<Message[]> {
    return objectsOf(account, { type: 'uri_token' });
  }

  /** What keeps the account from being deleted. Rejects unless all of it is known. */
  getAccountBlockerObjects(account: string): Promise<Message[]> {
    return objectsOf(account, { deletion_blockers_only: true }).catch((cause) => {
      this.logger.error('Unable to get account blocker objects', cause);
      throw new Error(Localize.t('account.unableToCheckAccountObjects'), { cause });
    });
  }

  /**
   * The account's trust lines, and what it owes on those of others. Rejects unless all of them are known: what is stored
   * would be replaced by a part.
   */
  async getFilteredAccountLines(account: string, sending?: SendOptions): Promise<AccountLines> {
    // Issuers have thousands. Nodes tell no more at once.
    const entries = await objectsOf(account, { type: 'state', limit: 400 }, sending);
    return {
      own: entries.filter((entry) => isOwnLine(entry, account)).map((entry) => RippleStateToTrustLine(entry, account)),
      issued: obligationsOf(debtsOn(entries, account), account),
      count: entries.length,
    };
  }

  /** The account's trust line for one token, if it has one. Rejects when the node doesn't tell. */
  async getFilteredAccountLine(
    account: string,
    { issuer, currency }: { issuer: string; currency: string },
  ): Promise<LineRecord | undefined> {
    // Nobody has one to himself, and nodes refuse the question.
    if (issuer === account) return undefined;
    const reply = await this.getLedgerEntry({ ripple_state: { accounts: [account, issuer], currency } });
    if ('error' in reply || !isOwnLine(reply.node, account)) return undefined;
    return RippleStateToTrustLine(reply.node, account);
  }

  /** In percent; nothing when the issuer takes none. */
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

  /** What the account can spend, as a decimal text in units of the native asset. */
  async getAccountAvailableBalance(account: string): Promise<string> {
    try {
      const { Balance, OwnerCount } = accountRootOf(await this.getAccountInfo(account));
      const balance = parseDecimal(Balance);
      const owned = numberOf(OwnerCount);
      if (!balance || owned === undefined) throw new Error('The node told no balance.');
      const { BaseReserve, OwnerReserve } = NetworkService.getNetworkReserve();
      const reserve = new BigNumber(OwnerReserve).times(owned).plus(BaseReserve);
      const available = balance.div(DROPS_PER_UNIT).minus(reserve).decimalPlaces(8, BigNumber.ROUND_HALF_UP);
      return available.isNegative() ? '0' : available.toFixed();
    } catch (cause) {
      this.logger.error('getAccountAvailableBalance', cause);
      throw new Error('Unable to fetch account balance, please check session logs for more info!', { cause });
    }
  }

  /** The number of the account's next transaction. An error of the node rejects with its code, such as "actNotFound". */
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

  /** Never rejects. "refused" is certain: nobody has it, and no ledger took it by another way. */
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
      const message = describeFailure(failure);
      return { hash: id, outcome: 'refused', success: false, engineResult: 'telFAILED', message };
    }
  }

  /**
   * Looks with every ledger that closes, for 30 seconds. They begin anew when the app comes back: while it sleeps it hears of
   * no ledger. Never rejects.
   */
  verifyTransaction(hash: string): Promise<Verification> {
    return new Promise((resolve) => {
      let timer: ReturnType<typeof setTimeout> | undefined;
      const end = (verification: Verification) => {
        clearTimeout(timer);
        AppService.off('appStateChange', wait);
        NetworkService.offEvent('ledger', look);
        resolve(verification);
      };
      const look = async () => {
        const transaction = await this.getTransaction(hash).catch(() => undefined);
        const result = codeOf(recordOf(transaction?.meta).TransactionResult);
        if (transaction?.validated !== true || !result) return;
        const success = result === 'tesSUCCESS';
        end({ outcome: success ? 'succeeded' : 'failed', success, transaction });
      };
      const giveUp = () => end({ outcome: 'unconfirmed', success: false });
      const wait = (state: AppStateStatus) => {
        clearTimeout(timer);
        if (state !== AppStateStatus.Inactive) timer = setTimeout(giveUp, VERIFY_MS);
      };
      wait(AppService.currentAppState);
      AppService.on('appStateChange', wait);
      NetworkService.onEvent('ledger', look);
    });
  }
}

/** The account's entry in the ledger. */
function accountRootOf(reply: Reply): Message {
  const failure = errorOf(reply);
  if (failure) throw new Error(failure);
  return recordOf(reply.account_data);
}

export const LedgerService = new LedgerQueries();
