/**
 * What a request says once it is signed. People read, and checks judge, what the codec reads back out of its own bytes: no
 * spelling means one thing on the screen and another one in the ledger.
 */
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { BinaryCodec } from '#/ledger/codec';
import { getNativeAsset } from '#/ledger/model/monetary';
import { NetworkService } from '#/ledger/network/network-service';

type Json = Record<string, unknown>;

/** Amounts that people may be asked for. */
const askedFor = ['Amount', 'SendMax', 'DeliverMin', 'Fee'];

const isRecord = (value: unknown): value is Json => typeof value === 'object' && value !== null;

/** Whether people have to fill the amount in. It may name its token already. */
export function isLeftOpen(amount: unknown): boolean {
  const value = isRecord(amount) ? amount.value : amount;
  return value === undefined || value === null || value === '';
}

/** Throws an error for the user when there is no such form. */
export function signedForm(request: Json): Json {
  const definitions = NetworkService.getNetworkDefinitions();
  const { TransactionType: type } = request;
  // Another network may know it. Here nobody can sign it, and whoever tries is told so.
  if (type && !definitions.transactionNames.includes(String(type))) return structuredClone(request);
  const open = askedFor.filter((name) => isLeftOpen(request[name]));
  const blanks = open.map((name) => [name, blank(request[name])]);
  // Whoever names no account leaves it to the user.
  const written = { ...request, Account: request.Account || undefined, ...Object.fromEntries(blanks) };
  try {
    BinaryCodec.nativeAsset.set(getNativeAsset());
    const signed = BinaryCodec.decode(BinaryCodec.encode(written, definitions), definitions);
    for (const name of open) if (signed[name]) signed[name] = { ...signed[name], value: '' };
    return signed;
  } catch (cause) {
    const reason = LoggerService.normalizeError(cause);
    throw new Error(`${Localize.t('payload.unexpectedPayloadErrorOccurred')}\n\n${reason}`, { cause });
  }
}

/** A token without its value stays the same token. */
function blank(amount: unknown): unknown {
  return isRecord(amount) && amount.currency !== getNativeAsset() ? { ...amount, value: '0' } : undefined;
}
