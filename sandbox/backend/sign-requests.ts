/**
 * Stores the sign requests, the wallets that know them, and the answers of the wallets.
 */
import { createHash, randomUUID } from 'node:crypto';
import { settings } from '#/base/settings';
import { PseudoTransactionTypes } from '#/ledger/model/types';
import type { Device } from './devices';
import { Failure } from './failure';
import type { Json } from './json';

export interface RequestOptions {
  /** The transaction to sign. If it has no `TransactionType`, `tx_type` must say what it is, such as "SignIn". */
  request_json: Json;
  tx_type?: string;
  /** The wallet submits the signed transaction, unless this is `false`. */
  submit?: boolean;
  multisign?: boolean;
  pathfinding?: boolean;
  signers?: string[];
  custom_instruction?: string;
  return_url_app?: string;
  /** The key of the only network on which the request may be signed. */
  force_network?: string;
  application?: { name: string; icon_url: string };
  /** The wallet refuses a request with one of these three members. */
  expired?: boolean;
  resolved?: boolean;
  badDigest?: boolean;
}

export interface SignRequest extends RequestOptions {
  uuid: string;
  /** The link that people open, paste or scan. */
  link: string;
  createdAt: Date;
  resolvedAt?: Date;
  /** How wallets have found the request, such as "QR". There is one entry for each time that it was opened. */
  origins: string[];
  /** The answers of the wallets. */
  reports: Json[];
}

const lifetime = 24 * 60 * 60 * 1000;

const sha1 = (text: string) => createHash('sha1').update(text).digest('hex');

export class SignRequests {
  private readonly byId = new Map<string, SignRequest>();
  /** The wallets that list the request, because it was sent to them or they have opened it. */
  private readonly knownTo = new WeakMap<SignRequest, Set<Device>>();

  constructor(private readonly shop: { name: string; icon_url: string }) {}

  create(options: RequestOptions): SignRequest {
    const uuid = randomUUID();
    const request: SignRequest = {
      application: this.shop,
      ...withPseudoType(options),
      uuid,
      link: `https://${settings.webHost}/sign/${uuid}`,
      createdAt: new Date(),
      resolvedAt: options.resolved ? new Date() : undefined,
      origins: [],
      reports: [],
    };
    this.byId.set(uuid, request);
    this.knownTo.set(request, new Set());
    return request;
  }

  get(uuid = ''): SignRequest {
    const request = this.byId.get(uuid);
    if (!request) throw new Failure(404, 'There is no such request.');
    return request;
  }

  list(request: SignRequest, device: Device): void {
    this.knownTo.get(request)?.add(device);
  }

  /** Returns the open requests of a device, the newest first. */
  pendingOf(device: Device): SignRequest[] {
    const isPending = (request: SignRequest) =>
      !request.resolvedAt && !request.expired && this.knownTo.get(request)?.has(device);
    return [...this.byId.values()].filter(isPending).reverse();
  }

  /** Returns the request in the API's format. The digest depends on the device, so other wallets don't accept it. */
  describe(request: SignRequest, device: Device): Json {
    const { request_json, tx_type = request_json.TransactionType, submit = true, signers = [], ...options } = request;
    const { multisign = false, pathfinding = false, expired = false, badDigest, createdAt, resolvedAt } = options;
    const { uuid, application, custom_instruction, return_url_app, force_network } = options;
    const hash = sha1(`${sha1(canonical(request_json))}+${badDigest ? 'another device' : device.uniqueId}`);
    const expires_at = new Date(createdAt.getTime() + (expired ? 0 : lifetime)).toISOString();
    const details = { custom_instruction, return_url_app, force_network };
    return {
      payload: { tx_type, request_json, hash, created_at: createdAt.toISOString(), expires_at },
      meta: { uuid, submit, multisign, pathfinding, signers, expired, ...details },
      application,
      response: { resolved_at: resolvedAt?.toISOString() ?? null },
    };
  }

  /**
   * Adds the answer of a wallet. Only one signature or refusal is accepted, but the transaction's result may be
   * reported later.
   */
  report(request: SignRequest, report: Json): void {
    if (!report.dispatched) {
      if (request.resolvedAt) throw new Failure(409, 'The request was settled before.');
      if (!report.reject && !report.signed_blob) throw new Failure(800, 'The signed transaction is missing.');
      request.resolvedAt = new Date();
    }
    request.reports.push(report);
  }
}

/** People write "SignIn" requests like transactions, but wallets expect the type outside `request_json`. */
function withPseudoType(options: RequestOptions): RequestOptions {
  const { TransactionType, ...request_json } = options.request_json;
  const tx_type = Object.values(PseudoTransactionTypes).find((type) => type === TransactionType);
  return tx_type ? { ...options, tx_type, request_json } : options;
}

/** Writes a value for the digest. The wallet must write exactly the same text. */
function canonical(value: unknown): string {
  if (Array.isArray(value)) return `[${value.map(canonical).join(',')}]`;
  if (typeof value !== 'object' || value === null) return JSON.stringify(value);
  const members = Object.entries(value).sort(([one], [other]) => (one < other ? -1 : 1));
  return `{${JSON.stringify(members.map(([name]) => name))}${members.map(([, item]) => `${canonical(item)},`).join('')}}`;
}
