/**
 * Converts a request to exactly what will be signed. The request is encoded and decoded again, and people read, and
 * checks use, only the result. So no spelling can mean one thing on the screen and another one in the ledger, and no
 * member of the request is lost without a message.
 */
import { term } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { isRecord } from '#/base/unknown';
import { BinaryCodec } from '#/ledger/codec';
import { needsNetworkId } from '#/ledger/codec/network-id';
import { strayMember } from '#/ledger/codec/stray-member';
import { TransactionFactory } from '#/ledger/model/factory';
import type { Json } from '#/ledger/model/fields';
import { getNativeAsset } from '#/ledger/model/monetary';
import type { PseudoTransactionTypes } from '#/ledger/model/types';
import { NetworkService } from '#/ledger/network/network-service';
import { RefusedHere } from './payload-errors';

/** An empty text in these members means that they are missing. */
const optional = ['Amount', 'SendMax', 'DeliverMin', 'Fee'];

/**
 * These values also mean that the member is missing: the user chooses the account, a regular key is removed, and a
 * channel belongs to the signer's key.
 */
const none: Record<string, string | undefined> = { Account: '', PublicKey: '', RegularKey: '', TicketSequence: '0' };

/** Members that nodes and explorers add to each transaction. Ledgers don't accept them. */
const toldBeside = [
  'close_time_iso',
  'ctid',
  'date',
  'hash',
  'inLedger',
  'ledger_hash',
  'ledger_index',
  'meta',
  'validated',
];

/** Ledgers accept at most this many paths, with this many steps each. */
const MOST_PATHS = 6;
const LONGEST_PATH = 8;

/** `true` if people have to fill in the amount. Its token may be set already. */
export function isLeftOpen(amount: unknown): boolean {
  const value = isRecord(amount) ? amount.value : amount;
  return value === undefined || value === null || value === '';
}

/**
 * Returns the name of the amount that people may fill in. If any other amount is missing, the request can't be signed.
 */
export function typedAmount({ TransactionType, Amount, DeliverMin }: Json): string | undefined {
  if (TransactionType === 'Payment') return 'Amount';
  if (TransactionType === 'CheckCreate') return 'SendMax';
  if (TransactionType !== 'CheckCash') return undefined;
  return Amount !== undefined && isLeftOpen(DeliverMin) ? 'Amount' : 'DeliverMin';
}

/** An error message for people, who can't correct the request themselves. */
export const invalid = (reason: string, cause?: unknown): Error =>
  new Error(`${Localize.t('payload.unexpectedPayloadErrorOccurred')}\n\n${reason}`, { cause });

/**
 * `true` if the current network has this type. Until its node has sent the network's definitions, some may be missing.
 */
export const isOnNetwork = ({ TransactionType: type }: Json): boolean =>
  !type || NetworkService.getNetworkDefinitions().transactionNames.includes(String(type));

/** Removes members that have no effect. */
function wantedOf({ DeliverMax, ...request }: Json): Json {
  const isWanted = ([name, value]: [string, unknown]) => !toldBeside.includes(name) && String(value) !== none[name];
  const wanted = Object.fromEntries(Object.entries(request).filter(isWanted));
  // Newer nodes have the amount of a payment in two members.
  const isRepeated = DeliverMax === undefined || JSON.stringify(DeliverMax) === JSON.stringify(request.Amount);
  return isRepeated ? wanted : { ...wanted, DeliverMax };
}

/** Throws an error with a message for people if the request can't be signed. */
export function signedForm(json: Json): Json {
  const request = wantedOf(json);
  const definitions = NetworkService.getNetworkDefinitions();
  // Another network may know the type. Here the request is shown, but signing it fails with a message.
  if (!isOnNetwork(request)) return structuredClone(request);
  const stray = strayMember(request, definitions);
  if (stray && !NetworkService.hasOwnDefinitions()) {
    throw new RefusedHere(`"${term(stray)}": ${Localize.t('payload.nodeCannotTell')}`);
  }
  if (stray) throw invalid(`"${term(stray)}" can't be signed on this network.`);
  if (hasTooManyPaths(request)) throw invalid('"Paths" has more than ledgers take.');
  const written: Json = { ...request };
  const asked = typedAmount(request);
  const open = optional.filter((name) => isLeftOpen(request[name]));
  for (const name of open) {
    const amount = request[name];
    if (name === asked) written[name] = blank(amount);
    // People choose the fee, so any form of it is accepted.
    else if (name === 'Fee' || !isRecord(amount)) written[name] = undefined;
  }
  const empty = Object.entries(written).find(
    ([name, value]) => value !== undefined && isLeftOpen(value) && definitions.field.get(name)?.type.name === 'Amount',
  );
  if (empty) throw invalid(`"${term(empty[0])}" has no value.`);
  try {
    BinaryCodec.nativeAsset.set(getNativeAsset());
    const signed = BinaryCodec.decode(BinaryCodec.encode(written, definitions), definitions);
    if (passesForNative(signed)) throw new Error(`Nobody issues ${getNativeAsset()}.`);
    if (signed.TicketSequence && signed.Sequence) throw new Error('"Sequence" has no place beside a "TicketSequence".');
    for (const name of open) if (signed[name]) signed[name] = { ...signed[name], value: '' };
    // Ledgers with a low id refuse transactions that name it.
    const { NetworkID: id } = signed;
    if (typeof id === 'number' && !needsNetworkId(id) && id === NetworkService.getNetworkId()) delete signed.NetworkID;
    return signed;
  } catch (cause) {
    throw invalid(LoggerService.normalizeError(cause), cause);
  }
}

const hasTooManyPaths = ({ Paths: paths }: Json): boolean =>
  Array.isArray(paths) && (paths.length > MOST_PATHS || paths.some((path) => Object(path).length > LONGEST_PATH));

/** `true` if a token has the code of the native asset. People would mistake one for the other. */
function passesForNative(value: unknown): boolean {
  if (Array.isArray(value)) return value.some(passesForNative);
  if (!isRecord(value)) return false;
  const isToken = value.value !== undefined && value.issuer !== undefined;
  return (isToken && value.currency === getNativeAsset()) || Object.values(value).some(passesForNative);
}

/** Removes the value of an amount, but keeps its token. */
function blank(amount: unknown): unknown {
  return isRecord(amount) && amount.currency !== getNativeAsset() ? { ...amount, value: '0' } : undefined;
}

/**
 * Does the same for sign-ins and claims. Other members aren't signed, so they have no effect. Claims have a binary form
 * of their own, which can't contain tokens.
 */
export function pseudoForm(request: Json, type: PseudoTransactionTypes): Json {
  const members = type === 'PaymentChannelAuthorize' ? spelledOut(request) : request;
  const { JsonForSigning } = TransactionFactory.getPseudoTransaction(members, type);
  const claim = signedForm(JsonForSigning);
  const { Channel: channel, Amount: amount } = claim;
  // The caller tells people what is missing.
  if (channel === undefined || amount === undefined) return claim;
  try {
    BinaryCodec.encodeForSigningClaim({ channel, amount });
    return claim;
  } catch (cause) {
    throw invalid(LoggerService.normalizeError(cause), cause);
  }
}

/** Claims on payment channels have two spellings. This converts both to the same form. */
function spelledOut({ channel, amount, ...members }: Json): Json {
  const claim = Object.entries({ Channel: channel, Amount: amount }).filter(([, value]) => value !== undefined);
  const twice = claim.find(([name]) => members[name] !== undefined);
  if (twice) throw invalid(`"${twice[0]}" is there twice.`);
  return { ...members, ...Object.fromEntries(claim) };
}
