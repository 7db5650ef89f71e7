/**
 * What a request says once it is signed. People read, and checks judge, what the codec reads back out of its own bytes: no
 * spelling means one thing on the screen and another one in the ledger, and nothing that was asked for gets lost between.
 */
import { term } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { isRecord } from '#/base/unknown';
import { BinaryCodec } from '#/ledger/codec';
import { needsNetworkId } from '#/ledger/codec/network-id';
import { strayMember } from '#/ledger/codec/stray-member';
import { TransactionFactory } from '#/ledger/model/factory';
import { getNativeAsset } from '#/ledger/model/monetary';
import type { PseudoTransactionTypes } from '#/ledger/model/types';
import { NetworkService } from '#/ledger/network/network-service';

type Json = Record<string, unknown>;

/** An empty text stands for none. */
const optional = ['Amount', 'SendMax', 'DeliverMin', 'Fee'];

/** So do these values: the user chooses the account, a regular key is removed, and a channel counts by the signer's key. */
const none: Record<string, string | undefined> = { Account: '', PublicKey: '', RegularKey: '', TicketSequence: '0' };

/** What nodes and explorers tell beside each transaction. No ledger wants it back. */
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

/** Ledgers take no more paths, and no longer ones. */
const MOST_PATHS = 6;
const LONGEST_PATH = 8;

/** Whether people have to fill the amount in. It may name its token already. */
export function isLeftOpen(amount: unknown): boolean {
  const value = isRecord(amount) ? amount.value : amount;
  return value === undefined || value === null || value === '';
}

/** The one amount that people are asked for, if it is open: nobody can complete any other. */
export function typedAmount({ TransactionType, Amount, DeliverMin }: Json): string | undefined {
  if (TransactionType === 'Payment') return 'Amount';
  if (TransactionType === 'CheckCreate') return 'SendMax';
  if (TransactionType !== 'CheckCash') return undefined;
  return Amount !== undefined && isLeftOpen(DeliverMin) ? 'Amount' : 'DeliverMin';
}

/** For the user, who can do nothing about it. */
export const invalid = (reason: string, cause?: unknown): Error =>
  new Error(`${Localize.t('payload.unexpectedPayloadErrorOccurred')}\n\n${reason}`, { cause });

/** Whether the current network knows the type. Before its node has told them, it may lack some. */
export const isOnNetwork = ({ TransactionType: type }: Json): boolean =>
  !type || NetworkService.getNetworkDefinitions().transactionNames.includes(String(type));

/** Without the members that ask for nothing. */
function wantedOf({ DeliverMax, ...request }: Json): Json {
  const isWanted = ([name, value]: [string, unknown]) => !toldBeside.includes(name) && String(value) !== none[name];
  const wanted = Object.fromEntries(Object.entries(request).filter(isWanted));
  // Newer nodes tell the amount of a payment twice.
  const isRepeated = DeliverMax === undefined || JSON.stringify(DeliverMax) === JSON.stringify(request.Amount);
  return isRepeated ? wanted : { ...wanted, DeliverMax };
}

/** Throws an error for the user when there is no such form. */
export function signedForm(json: Json): Json {
  const request = wantedOf(json);
  const definitions = NetworkService.getNetworkDefinitions();
  // Another network may know it. Here nobody can sign it, and whoever tries is told so.
  if (!isOnNetwork(request)) return structuredClone(request);
  const stray = strayMember(request, definitions);
  if (stray && !NetworkService.hasOwnDefinitions()) {
    throw invalid(`"${term(stray)}": ${Localize.t('payload.nodeCannotTell')}`);
  }
  if (stray) throw invalid(`"${term(stray)}" can't be signed on this network.`);
  if (hasTooManyPaths(request)) throw invalid('"Paths" has more than ledgers take.');
  const written: Json = { ...request };
  const asked = typedAmount(request);
  const open = optional.filter((name) => isLeftOpen(request[name]));
  for (const name of open) {
    const amount = request[name];
    if (name === asked) written[name] = blank(amount);
    // The fee is chosen, whatever form it has.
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
    // Ledgers that are named in no transaction refuse one that names them.
    const { NetworkID: id } = signed;
    if (typeof id === 'number' && !needsNetworkId(id) && id === NetworkService.getNetworkId()) delete signed.NetworkID;
    return signed;
  } catch (cause) {
    throw invalid(LoggerService.normalizeError(cause), cause);
  }
}

const hasTooManyPaths = ({ Paths: paths }: Json): boolean =>
  Array.isArray(paths) && (paths.length > MOST_PATHS || paths.some((path) => Object(path).length > LONGEST_PATH));

/** Whether an amount of somebody's token goes by the very code of the native asset. People would take one for the other. */
function passesForNative(value: unknown): boolean {
  if (Array.isArray(value)) return value.some(passesForNative);
  if (!isRecord(value)) return false;
  const isToken = value.value !== undefined && value.issuer !== undefined;
  return (isToken && value.currency === getNativeAsset()) || Object.values(value).some(passesForNative);
}

/** A token without its value stays the same token. */
function blank(amount: unknown): unknown {
  return isRecord(amount) && amount.currency !== getNativeAsset() ? { ...amount, value: '0' } : undefined;
}

/**
 * The same for what only resembles a transaction. What else came with it isn't signed, and binds nobody. Claims have a binary
 * form of their own, without room for tokens.
 */
export function pseudoForm(request: Json, type: PseudoTransactionTypes): Json {
  const members = type === 'PaymentChannelAuthorize' ? spelledOut(request) : request;
  const { JsonForSigning } = TransactionFactory.getPseudoTransaction(members, type);
  const claim = signedForm(JsonForSigning);
  const { Channel: channel, Amount: amount } = claim;
  // Whoever shows it says what is missing.
  if (channel === undefined || amount === undefined) return claim;
  try {
    BinaryCodec.encodeForSigningClaim({ channel, amount });
    return claim;
  } catch (cause) {
    throw invalid(LoggerService.normalizeError(cause), cause);
  }
}

/** Claims on payment channels come in two spellings. Whichever it is, it is shown and signed as one. */
function spelledOut({ channel, amount, ...members }: Json): Json {
  const claim = Object.entries({ Channel: channel, Amount: amount }).filter(([, value]) => value !== undefined);
  const twice = claim.find(([name]) => members[name] !== undefined);
  if (twice) throw invalid(`"${twice[0]}" is there twice.`);
  return { ...members, ...Object.fromEntries(claim) };
}
