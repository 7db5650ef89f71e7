/**
 * Takes a composed transaction to the ledger: fills in what it lacks, has it signed in the vault, submits it and finds
 * out what became of it.
 *
 * ```ts
 * const accepted = transaction.acceptedCopy(); // nothing that changes later is signed
 * await accepted.sign(account); // rejects without a reason when the user closes the vault
 * const { outcome } = await accepted.submit();
 * if (outcome !== 'refused') await accepted.verify();
 * accepted.FinalResult.outcome; // 'succeeded', 'failed' or 'unconfirmed'
 * ```
 */

import { Navigator } from '#/app/navigation/navigator';
import type { ShowArguments } from '#/app/navigation/screens';
import { AppScreens } from '#/base/constants';
import { describeFailure } from '#/base/failure';
import { term } from '#/base/foreign-text';
import { Localize, type TranslationKey } from '#/base/localize';
import { recordOf } from '#/base/unknown';
import { needsNetworkId } from '#/ledger/codec/network-id';
import { LedgerService, type SubmitResult, type Verification } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { getNextNumber, submitServiceFee } from '#/ledger/network/next-number';
import { codeOf, errorOf } from '#/ledger/network/reply';
import type { Departure } from '#/ledger/network/submission';
import type { Account } from '#/storage/models/account';
import type { Network } from '#/storage/models/network';

type Members = Record<string, unknown>;

/** What is needed of the class that becomes signable. */
interface Signable {
  _tx: Members;
  _meta: Members;
  hash?: string;
  readonly InstanceType: string;
  /** That the transaction cashes or cancels. It is loaded beside the JSON, and asked before the signature. */
  Check?: unknown;
}

// biome-ignore lint/suspicious/noExplicitAny: the language asks for it in a class that extends any other.
type SignableClass = new (...args: any[]) => Signable;

/** What the vault gives. Requests that aren't transactions have no id. */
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
   * "succeeded" and "failed" are certain. "unconfirmed" may still succeed: it must not be paid again.
   */
  outcome: Verification['outcome'];
  /** Seen in a validated ledger, with success. */
  success: boolean;
  /** The ledger's code; before it has one, that of the submission. */
  code?: string;
  /** The node's words, unless it is a success. */
  message?: string;
}

type Signer = Pick<Account, 'address' | 'publicKey'>;
/** With the key that is about to sign. */
type Confirm = (publicKey: string) => Promise<void>;
type VaultProps = ShowArguments<typeof AppScreens.Overlay.Vault>[0];

/** A lower `LastLedgerSequence` is a number of ledgers, not a ledger: the first one that exists has this index. */
export const FIRST_LEDGER = 32_570;

/** Ledgers that a signature needs to arrive. */
const FEWEST_LEDGERS = 5;

export function SignMixin<Base extends SignableClass>(Base: Base) {
  return class extends Base {
    /** Ledgers that may close before the transaction expires. */
    DefaultLastLedgerOffset = 20;
    SignedBlob?: string;
    SignMethod?: string;
    SignerPubKey?: string;
    SignerAccount?: string;
    /** The last one before the signature. No ledger before it can have the transaction. */
    firstLedger = 0;
    /** Where no other key of the account counts. */
    SigningKey?: string;
    /** In drops. A payment of its own carries it. */
    ServiceFee?: number;
    ServiceFeeTx?: SigningResult;
    /** The name of the app that has asked, for the vault. */
    RequestedBy?: string;
    isSubmitted = false;
    SubmitResult?: SubmitResult;
    VerifyResult = { success: false };
    private readonly consent = new AbortController();
    /** The network that the user accepted it for: on another one it would mean something else. */
    private network?: Network;
    /** What an attempt to sign has added. */
    private readonly added: string[] = [];
    /** The account's next number when the user accepted it; with a ticket, whether that was there. */
    private place?: number | boolean;

    /** What the user sees at this moment, apart from the original: only this is signed, whatever happens to that. */
    acceptedCopy(): this {
      const Class = this.constructor as new (json: Members, metadata: Members) => this;
      const copy = new Class(structuredClone(this._tx), structuredClone(this._meta));
      copy.ServiceFee = this.ServiceFee;
      if (this.Check) copy.Check = this.Check;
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
     * At the slide, before people are asked anything. With the number of that moment the ledger takes it once, however long
     * their answers take: with a later one it could be paid twice.
     */
    async takePlace({ address }: Signer): Promise<void> {
      if (this.isPseudo()) return;
      const hasOwnNumber = Boolean(this._tx.TicketSequence) || this._tx.Sequence !== undefined;
      this.place = await this.findPlace(address).catch((failure) => {
        if (!hasOwnNumber) throw failure;
        return undefined;
      });
    }

    /** Right before the signature. Rejects when it wouldn't be what the user has accepted, or the ledger wouldn't take it. */
    async checkPlace({ address }: Signer): Promise<void> {
      this.checkNetwork();
      if (this.place === undefined || this.place === (await this.findPlace(address))) return;
      throw new Error(Localize.t('errors.tefPAST_SEQ'));
    }

    private async findPlace(address: string): Promise<number | boolean> {
      const { Account: account = address, TicketSequence: ticket_seq } = this._tx;
      try {
        if (!ticket_seq) return await getNextNumber(String(account));
        return errorOf(await LedgerService.getLedgerEntry({ ticket: { account, ticket_seq } })) === undefined;
      } catch (cause) {
        throw new Error(Localize.t('global.unableToSetAccountSequence'), { cause });
      }
    }

    /** What must be there before the vault opens. */
    async prepare(account: Signer): Promise<void> {
      if (this.isPseudo()) return;
      if (!this._tx.Fee) throw new Error(Localize.t('global.transactionFeeIsNotSet'));
      if (LedgerService.isBehind()) throw new Error(Localize.t('payload.nodeIsBehind'));
      // The ledger takes a ticket or a number, never both.
      if (this._tx.TicketSequence) this.add('Sequence', 0);
      if (this._tx.Sequence !== undefined) return;
      if (this.place === undefined) await this.takePlace(account);
      this.add('Sequence', this.place);
    }

    /** For the vault, right before the signature: the transaction expires soon after. */
    populateFields({ lastLedgerOffset, publicKey }: { lastLedgerOffset?: number; publicKey?: string } = {}): void {
      if (this.isPseudo()) return;
      this.checkNetwork();
      // Whoever signs for the channel can sign its claims.
      if (this._tx.TransactionType === 'PaymentChannelCreate' && publicKey) this.add('PublicKey', publicKey);
      const { LastLedger } = LedgerService.getLedgerStatus();
      if (!LastLedger) throw new Error(Localize.t('global.unableToGetLastClosedLedger'));
      this.firstLedger = LastLedger;
      this.add('LastLedgerSequence', lastLedgerOffset || this.DefaultLastLedgerOffset);
      const last = Number(this._tx.LastLedgerSequence);
      this._tx.LastLedgerSequence = last < FIRST_LEDGER ? LastLedger + last : last;
      this.checkExpiry(LastLedger);
      const networkId = NetworkService.getNetworkId();
      if (needsNetworkId(networkId)) this.add('NetworkID', networkId);
    }

    /** For a signature that was waited for: by now it may be worth nothing. */
    async checkTime(): Promise<void> {
      if (this.isPseudo()) return;
      await LedgerService.whenLastLedgerIsKnown().catch(() => this.giveUp('payload.notSignedWithoutAnswer'));
      this.checkExpiry(LedgerService.getLedgerStatus().LastLedger);
    }

    /** People have read when it expires. They are asked again, and never sign another time than that. */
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
     * Gives the signed blob. Rejects without a reason when the user closes the vault. That waits for `confirm` once it has
     * the key, and signs nothing if it rejects.
     */
    async sign(account: Signer, multiSign = false, confirm: Confirm = async () => {}): Promise<string> {
      if (!account) throw new Error('Account param is required!');
      if (this.SignedBlob) throw new Error('Transaction already been signed!');
      this.network ??= NetworkService.getNetwork();
      this.checkNetwork();
      checkType(this._tx.TransactionType);
      for (const name of this.added.splice(0)) delete this._tx[name];
      this.add('Account', account.address);
      if (!multiSign) await this.prepare(account);
      if (this.isAborted) throw new Error('Transaction aborted!');
      return this.openVault(account, multiSign, confirm);
    }

    private openVault(account: Signer, multiSign: boolean, confirm: Confirm): Promise<string> {
      return new Promise((resolve, reject) => {
        let isDismissed = false;
        const onSign = (result: SigningResult, serviceFeeTx?: SigningResult) => {
          // A signature that was under way when the user gave up counts for nothing.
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
        // The vault takes transactions of any type; here only what all of them have in common is known.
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

    /** Never rejects. A second call is refused, and leaves the result of the first alone. */
    async submit(departure?: Departure): Promise<SubmitResult> {
      try {
        if (!this.SignedBlob) throw new Error('transaction is not signed!');
        if (this.isSubmitted) {
          throw new Error('transaction is in submitting phase or has been submitted to the ledger!');
        }
        if (this.isAborted) throw new Error('Transaction aborted!');
        this.checkNetwork();
      } catch (failure) {
        const refusal = refused(failure, this.hash);
        if (!this.isSubmitted) this.SubmitResult = refusal;
        return refusal;
      }
      this.isSubmitted = true;
      const failHard = this._tx.TransactionType === 'AccountDelete';
      this.SubmitResult = await LedgerService.submitTransaction(this.SignedBlob, this.hash, failHard, departure);
      return this.SubmitResult;
    }

    /** Takes over what the validated ledger says. The payment of the service fee follows a success. */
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

    /** What the owner has agreed to, from the slide to the signature. Whatever waits in between ends with it. */
    get agreement(): AbortSignal {
      return this.consent.signal;
    }

    get isAborted(): boolean {
      return this.agreement.aborted;
    }

    /** Nothing is signed or submitted from now on. */
    abort(reason: unknown = new Error('Transaction aborted!')): void {
      this.consent.abort(reason);
    }

    /** What became of it, as far as it is known. */
    get FinalResult(): FinalResult {
      const result = codeOf(this._meta.TransactionResult);
      const code = result ?? this.SubmitResult?.engineResult;
      if (result === 'tesSUCCESS') return { outcome: 'succeeded', success: true, code };
      const isCertain = result !== undefined || this.SubmitResult?.outcome === 'refused';
      const message = this.SubmitResult?.message;
      return { outcome: isCertain ? 'failed' : 'unconfirmed', success: false, code, message };
    }

    private isPseudo(): boolean {
      return this.InstanceType === 'PseudoTransaction';
    }

    /** Only where there is nothing yet. */
    private add(name: string, value: unknown): void {
      if (this._tx[name] !== undefined) return;
      this._tx[name] = value;
      this.added.push(name);
    }

    private checkNetwork(): void {
      if (this.network && !this.network.id.equals(NetworkService.getNetwork().id)) {
        throw new Error(`The transaction is for ${this.network.name}, and the app has left that network.`);
      }
    }
  };
}

/** Not every network knows every type. */
function checkType(type: unknown): void {
  if (!type || NetworkService.getNetworkDefinitions().transactionNames.includes(String(type))) return;
  if (!NetworkService.hasOwnDefinitions()) throw new Error(`"${term(type)}": ${Localize.t('payload.nodeCannotTell')}`);
  throw new Error(
    `Your current connected network doesn't support "${term(type)}" transaction. Please switch to a compatible network.`,
  );
}

function refused(failure: unknown, hash = ''): SubmitResult {
  const message = describeFailure(failure);
  return { outcome: 'refused', success: false, engineResult: 'telFAILED', message, hash };
}
