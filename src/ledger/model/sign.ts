/**
 * Adds everything to a transaction class that leads from the draft to the ledger: it fills in missing members, lets the
 * vault sign, submits, and finds the result.
 *
 * ```ts
 * const accepted = transaction.acceptedCopy(); // later changes have no effect
 * await accepted.sign(account); // rejects without a reason if the user closes the vault
 * const { outcome } = await accepted.submit();
 * if (outcome !== 'refused') await accepted.verify();
 * accepted.FinalResult.outcome; // 'succeeded', 'failed' or 'unconfirmed'
 * ```
 */

import { Navigator } from '#/app/navigation/navigator';
import type { ShowArguments } from '#/app/navigation/screens';
import { AppScreens } from '#/base/constants';
import { term } from '#/base/foreign-text';
import { Localize, type TranslationKey } from '#/base/localize';
import { recordOf } from '#/base/unknown';
import { needsNetworkId } from '#/ledger/codec/network-id';
import type { AmountValue, Json } from '#/ledger/model/fields';
import { LedgerService, type SubmitResult, unsent, type Verification } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { getNextNumber, submitServiceFee } from '#/ledger/network/next-number';
import { codeOf, errorOf } from '#/ledger/network/reply';
import type { Departure } from '#/ledger/network/submission';
import type { Account } from '#/storage/models/account';
import type { Network } from '#/storage/models/network';

/** What `SignMixin` needs from the class. */
interface Signable {
  _tx: Json;
  _meta: Json;
  hash?: string;
  readonly InstanceType: string;
  /**
   * The check that the transaction cashes or cancels. It isn't part of the JSON, and the checks before signing need it.
   */
  Check?: unknown;
  NamedEntries: Map<string, Json>;
}

// biome-ignore lint/suspicious/noExplicitAny: the language asks for it in a class that extends any other.
type SignableClass = new (...args: any[]) => Signable;

/** The result of the vault. Requests that aren't transactions have no id. */
export interface SigningResult {
  id?: string;
  signedTransaction: string;
  signerPubKey: string;
  /** How the key was unlocked, such as "PIN". */
  signMethod: string;
  signers?: string[];
}

export interface FinalResult {
  /**
   * "succeeded" and "failed" are certain. An "unconfirmed" transaction may still succeed, so it must not be paid again.
   */
  outcome: Verification['outcome'];
  /** `true` if a validated ledger has the transaction, and it has succeeded. */
  success: boolean;
  /** The result in the ledger, or before that the result of the submission. */
  code?: string;
  /** The message of the node, unless the transaction has succeeded. */
  message?: string;
}

/** Another transaction of the account came first. It may be an earlier attempt that has arrived after all. */
export class Overtaken extends Error {
  constructor() {
    super(Localize.t('errors.tefPAST_SEQ'));
  }
}

type Signer = Pick<Account, 'address' | 'publicKey'>;
/** Called with the public key that is about to sign. */
type Confirm = (publicKey: string) => Promise<void>;
type VaultProps = ShowArguments<typeof AppScreens.Overlay.Vault>[0];

/** The index of the first ledger that exists. A lower `LastLedgerSequence` is a number of ledgers to wait. */
export const FIRST_LEDGER = 32_570;

/** A signature needs at least this many ledgers to reach the ledger. */
const FEWEST_LEDGERS = 5;

/** The number of ledgers after which a signature by card expires. People need some time to find their card. */
export const CARD_LEDGERS = 150;

export function SignMixin<Base extends SignableClass>(Base: Base) {
  return class extends Base {
    /** The number of ledgers after which the transaction expires. */
    DefaultLastLedgerOffset = 20;
    SignedBlob?: string;
    SignMethod?: string;
    SignerPubKey?: string;
    SignerAccount?: string;
    /** The last ledger before the signature. Only later ones can include the transaction. */
    firstLedger = 0;
    /** Set if only this key may sign, whatever other keys the account has. */
    SigningKey?: string;
    /** In drops. It is paid with a second transaction. */
    ServiceFee?: number;
    ServiceFeeTx?: SigningResult;
    /** What leaves the account with the fee of the token's issuer, if no member says it. The vault shows it. */
    Spent?: AmountValue;
    /** The name of the app that has sent the request. The vault shows it. */
    RequestedBy?: string;
    isSubmitted = false;
    SubmitResult?: SubmitResult;
    VerifyResult = { success: false };
    private readonly consent = new AbortController();
    /** The network on which the user has accepted the transaction. On another one it would mean something else. */
    private network?: Network;
    /**
     * The account's next sequence number when the user accepted the transaction. With a ticket: whether that ticket
     * existed.
     */
    private place?: number | boolean;

    /**
     * Returns a copy of what the user sees at this moment. Only the copy is signed, so later changes to the original
     * have no effect.
     */
    acceptedCopy(): this {
      const Class = this.constructor as new (json: Json, metadata: Json) => this;
      const copy = new Class(structuredClone(this._tx), structuredClone(this._meta));
      copy.ServiceFee = this.ServiceFee;
      copy.Spent = this.Spent;
      if (this.Check) copy.Check = this.Check;
      copy.NamedEntries = new Map(this.NamedEntries);
      copy.network = NetworkService.getNetwork();
      return copy;
    }

    setServiceFee(drops: number): void {
      this.ServiceFee = drops;
    }

    setServiceFeeTx(transaction: SigningResult): void {
      this.ServiceFeeTx = transaction;
    }

    /**
     * Call it at the slide, before people are asked anything. With the sequence number of that moment, the ledger
     * accepts the transaction only once, however long people take to answer. With a later number, it could be paid
     * twice. Resolves to the number or ticket that the transaction uses up.
     */
    async takePlace({ address }: Signer): Promise<number | undefined> {
      if (this.isPseudo()) return undefined;
      const hasOwnNumber = Boolean(this._tx.TicketSequence) || this._tx.Sequence !== undefined;
      this.place = await this.findPlace(address, getNextNumber).catch((failure) => {
        if (!hasOwnNumber) throw failure;
        return undefined;
      });
      return Number(this._tx.TicketSequence || (this._tx.Sequence ?? this.place));
    }

    /**
     * Call it right before the signature. Rejects if the transaction isn't what the user has accepted any more, or if
     * the ledger would refuse it.
     */
    async checkPlace({ address }: Signer): Promise<void> {
      this.checkNetwork();
      // If a service fee is on its way by now, another transaction has come first.
      const numberOf = (account: string) => LedgerService.getAccountSequence(account);
      if (this.place === undefined || this.place === (await this.findPlace(address, numberOf))) return;
      throw new Overtaken();
    }

    private async findPlace(
      address: string,
      numberOf: (account: string) => Promise<number>,
    ): Promise<number | boolean> {
      const { Account: account = address, TicketSequence: ticket_seq } = this._tx;
      try {
        if (!ticket_seq) return await numberOf(String(account));
        return errorOf(await LedgerService.getLedgerEntry({ ticket: { account, ticket_seq } })) === undefined;
      } catch (cause) {
        throw new Error(Localize.t('global.unableToSetAccountSequence'), { cause });
      }
    }

    /** Fills in what must be there before the vault opens. */
    async prepare(account: Signer): Promise<void> {
      if (this.isPseudo()) return;
      if (!this._tx.Fee) throw new Error(Localize.t('global.transactionFeeIsNotSet'));
      if (LedgerService.isBehind()) throw new Error(Localize.t('payload.nodeIsBehind'));
      // The ledger accepts either a ticket or a sequence number, never both.
      if (this._tx.TicketSequence) this._tx.Sequence ??= 0;
      if (this._tx.Sequence !== undefined) return;
      if (this.place === undefined) await this.takePlace(account);
      this._tx.Sequence = this.place;
    }

    /** The vault calls it right before the signature, because the transaction expires soon after. */
    populateFields({ lastLedgerOffset, publicKey }: { lastLedgerOffset?: number; publicKey?: string } = {}): void {
      if (this.isPseudo()) return;
      this.checkNetwork();
      // The app may have changed to another node while the vault was open.
      if (LedgerService.isBehind()) this.giveUp('payload.nodeIsBehind');
      // The key that signs for the channel can also sign its claims.
      if (this._tx.TransactionType === 'PaymentChannelCreate' && publicKey) this._tx.PublicKey ??= publicKey;
      const { LastLedger } = LedgerService.getLedgerStatus();
      if (!LastLedger) throw new Error(Localize.t('global.unableToGetLastClosedLedger'));
      this.firstLedger = LastLedger;
      const last = Number(this._tx.LastLedgerSequence ?? (lastLedgerOffset || this.DefaultLastLedgerOffset));
      this._tx.LastLedgerSequence = last < FIRST_LEDGER ? LastLedger + last : last;
      this.checkExpiry(LastLedger);
      const networkId = NetworkService.getNetworkId();
      if (needsNetworkId(networkId)) this._tx.NetworkID ??= networkId;
    }

    /** For signatures that take time, as with a card: throws if the transaction has expired. */
    async checkTime(): Promise<void> {
      if (this.isPseudo()) return;
      await LedgerService.whenLastLedgerIsKnown().catch(() => this.giveUp('payload.notSignedWithoutAnswer'));
      this.checkExpiry(LedgerService.getLedgerStatus().LastLedger);
    }

    /**
     * People have read when the transaction expires. If that is too early now, they are asked again; the time is never
     * changed without them.
     */
    private checkExpiry(lastLedger: number): void {
      const isInTime = Number(this._tx.LastLedgerSequence) >= lastLedger + FEWEST_LEDGERS;
      if (!isInTime) this.giveUp('payload.notSignedInTime');
    }

    private giveUp(reason: TranslationKey): never {
      const failure = new Error(Localize.t(reason));
      this.abort(failure);
      throw failure;
    }

    /**
     * Returns the signed blob. Rejects without a reason if the user closes the vault. The vault waits for `confirm`
     * when it has the key, and doesn't sign if that rejects.
     */
    async sign(account: Signer, multiSign = false, confirm: Confirm = async () => {}): Promise<string> {
      if (!account) throw new Error('Account param is required!');
      if (this.SignedBlob) throw new Error('Transaction already been signed!');
      this.network ??= NetworkService.getNetwork();
      this.checkNetwork();
      checkType(this._tx.TransactionType);
      this._tx.Account ??= account.address;
      if (!multiSign) await this.prepare(account);
      if (this.isAborted) throw new Error('Transaction aborted!');
      return this.openVault(account, multiSign, confirm);
    }

    private openVault(account: Signer, multiSign: boolean, confirm: Confirm): Promise<string> {
      return new Promise((resolve, reject) => {
        let isDismissed = false;
        const onSign = (result: SigningResult, serviceFeeTx?: SigningResult) => {
          // If the user cancelled during the signature, it doesn't count.
          if (isDismissed) return;
          try {
            resolve(this.takeSignature(result, serviceFeeTx));
          } catch (failure) {
            reject(failure);
          }
        };
        const onDismissed = () => {
          isDismissed = true;
          reject();
        };
        // The vault accepts transactions of all types, so only their common members are known here.
        const request = {
          account,
          multiSign,
          transaction: this,
          confirm,
          onSign,
          onDismissed,
        } as unknown as VaultProps;
        Navigator.showOverlay(AppScreens.Overlay.Vault, request).then((isShown) => isShown || reject(), reject);
      });
    }

    private takeSignature(result: SigningResult, serviceFeeTx?: SigningResult): string {
      if (this.SignedBlob) throw new Error('Transaction already been signed!');
      if (serviceFeeTx) this.ServiceFeeTx = serviceFeeTx;
      const { id, signedTransaction, signerPubKey, signMethod, signers } = result;
      if (!signedTransaction || !signerPubKey || !signMethod) {
        throw new Error('Unable sign the transaction, missing required values signedBlob, signerPubKey, signMethod');
      }
      if (!id && !this.isPseudo()) {
        throw new Error('Unable sign the transaction, Non-Pseudo transactions requires transaction id.');
      }
      if (id) this._tx.hash = id;
      this.SignMethod = signMethod;
      this.SignerPubKey = signerPubKey;
      this.SignerAccount = signers?.[0];
      this.SignedBlob = signedTransaction;
      return signedTransaction;
    }

    /** Never rejects. A second call is refused, and the result of the first one stays. */
    async submit(departure?: Departure): Promise<SubmitResult> {
      try {
        if (!this.SignedBlob) throw new Error('transaction is not signed!');
        if (this.isSubmitted) {
          throw new Error('transaction is in submitting phase or has been submitted to the ledger!');
        }
        if (this.isAborted) throw new Error('Transaction aborted!');
        this.checkNetwork();
      } catch (failure) {
        const refusal = unsent(failure, this.hash);
        if (!this.isSubmitted) this.SubmitResult = refusal;
        return refusal;
      }
      this.isSubmitted = true;
      const failHard = this._tx.TransactionType === 'AccountDelete';
      this.SubmitResult = await LedgerService.submitTransaction(this.SignedBlob, this.hash, failHard, departure);
      return this.SubmitResult;
    }

    /** Stores what the validated ledger says. After a success, it submits the payment of the service fee. */
    async verify(): Promise<Verification> {
      if (!this.hash) throw new Error('transaction hash is required for verification!');
      const account = String(this._tx.Account);
      const verification = await LedgerService.verifyTransaction(this.hash);
      if (verification.transaction) {
        const { id, __networkId, meta, ...transaction } = verification.transaction;
        this._tx = transaction;
        this._meta = recordOf(meta);
      }
      const { success } = verification;
      this.VerifyResult = { success };
      const { signedTransaction, id } = this.ServiceFeeTx ?? {};
      if (success && signedTransaction && id) submitServiceFee(account, signedTransaction, id);
      return verification;
    }

    /**
     * Aborted when the user's agreement ends. It begins with the slide, and everything that waits until the signature
     * must use this signal.
     */
    get agreement(): AbortSignal {
      return this.consent.signal;
    }

    get isAborted(): boolean {
      return this.agreement.aborted;
    }

    /** Prevents signing and submitting from now on. */
    abort(reason: unknown = new Error('Transaction aborted!')): void {
      this.consent.abort(reason);
    }

    /** The result, as far as it is known. */
    get FinalResult(): FinalResult {
      const result = codeOf(this._meta.TransactionResult);
      const code = result ?? this.SubmitResult?.engineResult;
      if (result === 'tesSUCCESS') return { outcome: 'succeeded', success: true, code };
      const isCertain = result !== undefined || this.SubmitResult?.outcome === 'refused';
      const message = this.SubmitResult?.message;
      return { outcome: isCertain ? 'failed' : 'unconfirmed', success: false, code, message };
    }

    isPseudo(): boolean {
      return this.InstanceType === 'PseudoTransaction';
    }

    private checkNetwork(): void {
      if (this.network && !this.network.id.equals(NetworkService.getNetwork().id)) {
        throw new Error(`The transaction is for ${this.network.name}, and the app has left that network.`);
      }
    }
  };
}

/** Throws if the present network doesn't have this type. */
function checkType(type: unknown): void {
  if (!type || NetworkService.getNetworkDefinitions().transactionNames.includes(String(type))) return;
  if (!NetworkService.hasOwnDefinitions()) throw new Error(`"${term(type)}": ${Localize.t('payload.nodeCannotTell')}`);
  throw new Error(
    `Your current connected network doesn't support "${term(type)}" transaction. Please switch to a compatible network.`,
  );
}
