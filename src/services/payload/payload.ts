/**
 * A sign request. Another party has prepared it for this device: a transaction, a sign-in or a claim. Transactions that
 * the app makes itself have the same form, so that all of them are reviewed and signed in one way.
 */
import { AppConfig } from '#/base/constants';
import { Endpoints } from '#/base/endpoints';
import { term } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { looksLike, looksLikeAddress } from '#/base/look-alikes';
import { randomUUID } from '#/base/random';
import { isRecord, numberOf, textOf } from '#/base/unknown';
import { needed } from '#/base/within';
import { needsNetworkId } from '#/ledger/codec/network-id';
import { TransactionFactory } from '#/ledger/model/factory';
import type { Json } from '#/ledger/model/fields';
import { PseudoTransactionTypes } from '#/ledger/model/types';
import type { Pending } from '#/ledger/network/ledger-result';
import { NetworkService } from '#/ledger/network/network-service';
import type { BackendReply } from '#/services/api-reply';
import { ApiService } from '#/services/api-service';
import { askTwice } from '#/services/ask-twice';
import { nameByOthers } from '#/services/name-by-others';
import { date, flag, list, name, picture, words } from '#/services/read-reply';
import { DigestSerializeWithSHA1 } from './digest';
import { PayloadOrigin } from './origins';
import { isRefusedForGood, payloadFailure } from './payload-errors';
import { invalid, isLeftOpen, pseudoForm, signedForm } from './signed-form';
import { type DispatchedReport, type SignedReport, SignedRequests } from './signed-requests';

interface Request {
  tx_type: string;
  request_json: Json;
  created_at?: string;
  expires_at?: string;
  hash?: string;
}

interface Meta {
  uuid: string;
  submit?: boolean;
  multisign?: boolean;
  pathfinding?: boolean;
  signers: string[];
  custom_instruction?: string;
  return_url_app?: string;
  force_network?: string;
}

interface Application {
  name: string;
  icon_url?: string;
}

const logger = LoggerService.createLogger('Payload');

export class Payload {
  /** `true` if the backend refused the request when it was last asked about it. */
  isInvalid = false;

  private constructor(
    readonly payload: Request,
    readonly meta: Meta,
    private readonly origin: PayloadOrigin,
    /** `undefined` if the app made the request itself. */
    readonly application?: Application,
  ) {}

  /** Loads a request, and checks that it is meant for this device and still open. */
  static async from(uuid: string, origin: PayloadOrigin = PayloadOrigin.UNKNOWN): Promise<Payload> {
    try {
      const payload = Payload.fromList(await fetchOpenRequest(uuid, origin), origin);
      if (!payload.hasId(uuid)) throw new Error(Localize.t('payload.UnableVerifyPayload'));
      return payload;
    } catch (failure) {
      logger.error(`Cannot fetch payload from backend ${uuid}`, failure);
      throw failure;
    }
  }

  /** Makes a request for a transaction of the app itself. */
  static build(json: Json, instruction?: string, submit = true, pathfinding = false): Payload {
    const now = new Date().toISOString();
    const signers = list(filledText)([json.Account]);
    return new Payload(
      { tx_type: String(json.TransactionType), request_json: json, created_at: now, expires_at: now },
      { uuid: randomUUID(), submit, pathfinding, signers, custom_instruction: instruction },
      PayloadOrigin.UNKNOWN,
    );
  }

  /** Reads a request, such as an entry of the backend's list of open requests. Call `validate()` before you sign it. */
  static fromList(reply: unknown, origin: PayloadOrigin = PayloadOrigin.UNKNOWN): Payload {
    const { payload, meta, application } = Object(reply);
    const { tx_type, request_json, created_at, expires_at, hash } = Object(payload);
    const { uuid, signers, custom_instruction, return_url_app, force_network, ...flags } = Object(meta);
    if (typeof uuid !== 'string' || !isRecord(request_json) || !isOfType(tx_type, request_json)) {
      throw new Error(Localize.t('payload.UnableVerifyPayload'));
    }
    return new Payload(
      {
        tx_type,
        request_json,
        created_at: date(created_at),
        expires_at: filledText(expires_at),
        hash: filledText(hash),
      },
      {
        uuid,
        submit: flag(flags.submit),
        multisign: flag(flags.multisign),
        pathfinding: flag(flags.pathfinding),
        signers: list(filledText)(signers),
        custom_instruction: words(custom_instruction),
        return_url_app: filledText(return_url_app),
        force_network: filledText(force_network),
      },
      origin,
      { name: name(Object(application).name) ?? '', icon_url: picture(Object(application).icon_url) },
    );
  }

  /** Loads the request again. Rejects if the backend doesn't confirm exactly what was shown. */
  async validate(): Promise<void> {
    if (this.isGenerated()) return;
    try {
      const current = await Payload.from(this.getPayloadUUID(), this.origin);
      const isUnchanged = current.essence === this.essence;
      if (!isUnchanged || !(await verify(this.payload))) throw new Error(Localize.t('payload.UnableVerifyPayload'));
      this.isInvalid = false;
    } catch (failure) {
      const { cause } = Object(failure);
      // Without a cause, the backend has answered, and the request is wrong. If it can't be reached, the request may
      // still be valid.
      this.isInvalid = !cause || isRefusedForGood(cause);
      throw failure;
    }
  }

  /**
   * Everything that must not change after the request was shown: what is signed, by whom, and what happens with the
   * signature. The digest only covers the first.
   */
  private get essence(): string {
    const { signers, multisign, submit, force_network } = this.meta;
    return DigestSerializeWithSHA1.serialize([
      this.payload.request_json,
      signers,
      Boolean(multisign),
      Boolean(submit),
      force_network ?? '',
    ]);
  }

  /**
   * Reports the signature or the result to the backend. When this resolves, the report is saved and will be sent, even
   * if the app ends.
   */
  async patch(report: SignedReport | DispatchedReport, pending?: Pending): Promise<void> {
    if (!this.isGenerated()) await SignedRequests.report(this.getPayloadUUID(), this.origin, report, pending);
  }

  /**
   * Reports that the user or the app has declined the request. It doesn't wait and never fails. A signature that was
   * reported before stays valid.
   */
  reject(initiator: 'USER' | 'APP', reason?: string): void {
    if (this.isGenerated() || this.isSigned()) return;
    void SignedRequests.decline(this.getPayloadUUID(), {
      reject: true,
      reject_initiator: initiator,
      reject_reason: reason,
      origintype: this.origin,
    });
  }

  /** Returns a new transaction object each time, so that changes to it don't affect the request. */
  getTransaction() {
    const transaction = this.readTransaction();
    const [lost] = transaction.UnknownMembers;
    if (lost) throw invalid(`"${term(lost)}" has no place in this transaction.`);
    if (this.isPseudoTransaction()) return transaction;
    if (this.isMultiSign()) checkIsComplete(transaction.JsonForSigning);
    else if (transaction._tx.Signers) throw invalid('"Signers" has a place only where several are to sign.');
    return transaction;
  }

  private readTransaction() {
    const { request_json, tx_type } = this.payload;
    if (!this.isPseudoTransaction()) return TransactionFactory.getTransaction(signedForm(request_json));
    if (!isPseudoType(tx_type))
      throw new Error(`Requested pseudo transaction type "${term(tx_type)}" is not supported.`);
    return TransactionFactory.getPseudoTransaction(pseudoForm(request_json, tx_type), tx_type);
  }

  /** `true` if the user has to fill in the amount. */
  leavesOpen = (amount: string): boolean => isLeftOpen(this.payload.request_json[amount]);

  shouldSubmit = (): boolean => Boolean(this.meta.submit) && !this.isPseudoTransaction() && !this.isMultiSign();
  isMultiSign = (): boolean => Boolean(this.meta.multisign);
  isGenerated = (): boolean => this.application === undefined;
  /** `true` if this device has signed the request, even if the backend doesn't know it yet. */
  isSigned = (): boolean => SignedRequests.has(this.getPayloadUUID());
  isPseudoTransaction = (): boolean => !this.payload.request_json.TransactionType;
  isPathFinding = (): boolean => Boolean(this.meta.pathfinding);

  getOrigin = (): PayloadOrigin => this.origin;
  getPayloadUUID = (): string => this.meta.uuid;
  /** Links and codes may have the id in capitals. */
  hasId = (uuid: string): boolean => this.meta.uuid.toLowerCase() === uuid.toLowerCase();
  getReturnURL = (): string | undefined => this.meta.return_url_app;
  getCustomInstruction = (): string | undefined => this.meta.custom_instruction;
  getTransactionType = (): string => this.payload.tx_type;
  getRequestTime = (): string | undefined => this.payload.created_at;
  /** Writes "App: …" before a name like Kelvo's, or like that of somebody whom the user knows and doesn't pay. */
  getApplicationName = (): string => {
    if (!this.application) return AppConfig.appName;
    const { name } = this.application;
    // An address could be taken for the recipient.
    if (!name || looksLikeAddress(name)) return '';
    const { Destination, DestinationTag } = this.payload.request_json;
    const payee = { address: textOf(Destination) ?? '', tag: numberOf(DestinationTag) };
    const shown = looksLike(name, AppConfig.appName) ? undefined : nameByOthers(name, payee);
    return shown ?? Localize.t('payload.appNamed', { name });
  };
  /** `undefined` for the app's own requests, which show the app's logo. */
  getApplicationIcon = (): string | undefined => this.application?.icon_url;
  getSigners = (): string[] => this.meta.signers;
  getForcedNetwork = (): string | undefined => this.meta.force_network;

  /** The list of events sorts requests and transactions by this date. */
  get Date(): string | undefined {
    return this.payload.created_at;
  }
}

async function fetchOpenRequest(uuid: string, from: PayloadOrigin): Promise<BackendReply> {
  const headers = { 'X-Kelvo-Digest': DigestSerializeWithSHA1.DIGEST_HASH_ALGO };
  const ask = () => ApiService.fetch(Endpoints.Payload, 'GET', { uuid, from }, undefined, headers);
  const reply = await needed(askTwice(ask, isRefusedForGood)).catch((failure: unknown) => {
    throw payloadFailure(failure);
  });
  if (!(await verify(reply.payload))) throw new Error(Localize.t('payload.UnableVerifyPayload'));
  if (Object(reply.response).resolved_at) throw new Error(Localize.t('payload.payloadAlreadyResolved'));
  if (Object(reply.meta).expired) throw new Error(Localize.t('payload.payloadExpired'));
  return reply;
}

/** Checks that the type that people read is the type that they sign. */
function isOfType(type: unknown, { TransactionType }: Json): type is string {
  return typeof type === 'string' && (isPseudoType(type) ? !TransactionType : TransactionType === type);
}

/**
 * With several signers, all sign the same bytes, so nobody can add missing fields later. Without a network id where one
 * is needed, the signatures would be valid on another network, too.
 */
function checkIsComplete(json: Json): void {
  const wanted = ['Account', 'Fee', 'Sequence'];
  if (needsNetworkId(NetworkService.getNetworkId())) wanted.push('NetworkID');
  if (json.TransactionType === 'PaymentChannelCreate') wanted.push('PublicKey');
  const missing = wanted.find((name) => json[name] === undefined);
  if (missing) throw invalid(`"${missing}" is missing, and several are to sign.`);
}

/** Checks that the request's digest was made for this device. */
function verify(payload: unknown): Promise<boolean> {
  const { request_json, hash } = Object(payload);
  return DigestSerializeWithSHA1.digest(request_json).then(
    (digest) => digest === hash,
    () => false,
  );
}

const isPseudoType = (type: unknown): type is PseudoTransactionTypes =>
  typeof type === 'string' && Object.hasOwn(PseudoTransactionTypes, type);

const filledText = (value: unknown): string | undefined => textOf(value) || undefined;
