/**
 * Sign requests: who asks for what, which wallets know of it, and what they reported.
 */
import { createHash, randomUUID } from 'node:crypto';
import { settings } from '#/base/settings';
import { PseudoTransactionTypes } from '#/ledger/model/types';
import type { Device } from './devices';
import { Failure } from './failure';
import type { Json } from './json';

export interface RequestOptions {
  /** What is to be signed. Without a `TransactionType` it needs `tx_type`, such as "SignIn". */
  request_json: Json;
  tx_type?: string;
  /** Unless false, the wallet also submits what it has signed. */
  submit?: boolean;
  multisign?: boolean;
  pathfinding?: boolean;
  signers?: string[];
  custom_instruction?: string;
  return_url_app?: string;
  /** Key of the network on which alone it may be signed. */
  force_network?: string;
  application?: { name: string; icon_url: string };
  /** These make the wallet refuse it. */
  expired?: boolean;
  resolved?: boolean;
  badDigest?: boolean;
}

export interface SignRequest extends RequestOptions {
  uuid: string;
  /** For the wallet to open, paste or scan. */
  link: string;
  createdAt: Date;
  resolvedAt?: Date;
  /** How the wallets came to it, such as "QR": one entry each time that one asked for it. */
  origins: string[];
  /** What the wallets said of it, as it came. */
  reports: Json[];
}

const lifetime = 24 * 60 * 60 * 1000;

const sha1 = (text: string) => createHash('sha1').update(text).digest('hex');

export class SignRequests {
  private readonly byId = new Map<string, SignRequest>();
  /** Wallets that have a request on their list: it was sent to them, or they have opened it. */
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

  /** The latest first. */
  pendingOf(device: Device): SignRequest[] {
    const isPending = (request: SignRequest) =>
      !request.resolvedAt && !request.expired && this.knownTo.get(request)?.has(device);
    return [...this.byId.values()].filter(isPending).reverse();
  }

  /** As one device gets it: nobody else's wallet accepts the digest. */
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

  /** A signature or a refusal settles a request. What became of the transaction may be told at any time. */
  report(request: SignRequest, report: Json): void {
    if (!report.dispatched) {
      if (request.resolvedAt) throw new Failure(409, 'The request was settled before.');
      if (!report.reject && !report.signed_blob) throw new Failure(800, 'The signed transaction is missing.');
      request.resolvedAt = new Date();
    }
    request.reports.push(report);
  }
}

/** A "SignIn" is no transaction, though people write it like one: wallets want its type beside what is signed. */
function withPseudoType(options: RequestOptions): RequestOptions {
  const { TransactionType, ...request_json } = options.request_json;
  const tx_type = Object.values(PseudoTransactionTypes).find((type) => type === TransactionType);
  return tx_type ? { ...options, tx_type, request_json } : options;
}

/** The text over which digests are taken. Both sides must write the same one. */
function canonical(value: unknown): string {
  if (Array.isArray(value)) return `[${value.map(canonical).join(',')}]`;
  if (typeof value !== 'object' || value === null) return JSON.stringify(value);
  const members = Object.entries(value).sort(([one], [other]) => (one < other ? -1 : 1));
  return `{${JSON.stringify(members.map(([name]) => name))}${members.map(([, item]) => `${canonical(item)},`).join('')}}`;
}
