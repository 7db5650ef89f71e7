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
import { getNativeAsset } from '#/ledger/model/monetary';
import { NetworkService } from '#/ledger/network/network-service';

type Json = Record<string, unknown>;

/** An empty text stands for none. */
const optional = ['Amount', 'SendMax', 'DeliverMin', 'Fee'];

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

/** Throws an error for the user when there is no such form. */
export function signedForm(request: Json): Json {
  const definitions = NetworkService.getNetworkDefinitions();
  // Another network may know it. Here nobody can sign it, and whoever tries is told so.
  if (!isOnNetwork(request)) return structuredClone(request);
  const stray = strayMember(request, definitions);
  if (stray && !NetworkService.hasOwnDefinitions()) {
    throw invalid(`"${term(stray)}": ${Localize.t('payload.nodeCannotTell')}`);
  }
  if (stray) throw invalid(`"${term(stray)}" can't be signed on this network.`);
  // Whoever names no account leaves it to the user.
  const written: Json = { ...request, Account: request.Account || undefined };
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
    for (const name of open) if (signed[name]) signed[name] = { ...signed[name], value: '' };
    // Ledgers that are named in no transaction refuse one that names them.
    const { NetworkID: id } = signed;
    if (typeof id === 'number' && !needsNetworkId(id) && id === NetworkService.getNetworkId()) delete signed.NetworkID;
    return signed;
  } catch (cause) {
    throw invalid(LoggerService.normalizeError(cause), cause);
  }
}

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

/** The same for what only resembles a transaction. Claims have a binary form of their own, without room for tokens. */
export function pseudoForm(request: Json): Json {
  const claim = signedForm(spelledOut(request));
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
function spelledOut({ channel, amount, ...others }: Json): Json {
  const { command, ...members } = others;
  const claim = Object.entries({ Channel: channel, Amount: amount }).filter(([, value]) => value !== undefined);
  const twice = claim.find(([name]) => members[name] !== undefined);
  if (twice) throw invalid(`"${twice[0]}" is there twice.`);
  return { ...(command === 'channel_authorize' ? members : others), ...Object.fromEntries(claim) };
}
