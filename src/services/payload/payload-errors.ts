/**
 * What the backend's error codes about sign requests mean: the message for people, and whether another attempt can help.
 */
import { term } from '#/base/foreign-text';
import { Localize, type TranslationKey } from '#/base/localize';
import { ApiError } from '#/services/api-error';

/**
 * The reason why this device can't sign a request at the moment. The request itself is sound, so it stays open: it may
 * be signed later, or on another device.
 */
export class RefusedHere extends Error {}

const PayloadErrors = {
  /** The backend has refused the request or the report itself, so another attempt can't succeed. */
  final: new Map<number, TranslationKey>([
    [403, 'payload.payloadHandledByAnotherClient'],
    [404, 'payload.payloadNotFound'],
    [405, 'payload.invalidPayloadResult'],
    [409, 'payload.payloadAlreadyResolved'],
    [510, 'payload.payloadExpired'],
    [511, 'payload.payloadAlreadySigned'],
    [800, 'payload.invalidOrMissingSignedTransactionBlob'],
    [801, 'payload.transactionBlobDecodeError'],
    [802, 'payload.invalidTransactionId'],
    [803, 'payload.transactionIdMismatch'],
    [804, 'payload.InvalidMultiSignAccount'],
  ]),
  /** The same attempt may succeed later, as after all errors without a text. */
  passing: new Map<number, TranslationKey>([[509, 'payload.payloadCouldNotBeUpdated']]),
};

export const isRefusedForGood = (failure: unknown): boolean =>
  failure instanceof ApiError && PayloadErrors.final.has(failure.code);

export function payloadFailure(failure: unknown): Error {
  if (!(failure instanceof ApiError)) {
    return new Error(Localize.t('payload.notSignedWithoutAnswer'), { cause: failure });
  }
  const { code, reference } = failure;
  const known = PayloadErrors.final.get(code) ?? PayloadErrors.passing.get(code);
  if (known) return new Error(Localize.t(known), { cause: failure });
  const text = reference
    ? Localize.t('payload.unexpectedErrorOccurred', { reference: term(reference) })
    : Localize.t('global.unexpectedErrorOccurred');
  return new Error(text, { cause: failure });
}
