/**
 * Finds the ledger's code for a token's name as people and shops write it, such as "RLUSD".
 */
import { HexEncoding } from '#/base/strings';
import { Currency } from '#/ledger/codec/types/currency';
import { getNativeAsset } from '#/ledger/model/monetary';

/** The number of hexadecimal digits in a long code. */
const CODE_DIGITS = 40;

/** Returns `undefined` if no token can have this name. */
export function tokenCode(name: string): string | undefined {
  const short = /^[!-~]{3}$/.test(name) ? Currency.from(name).iso() : undefined;
  const code = /^[0-9a-f]{40}$/i.test(name) ? Currency.from(name.toUpperCase()).toJSON() : short;
  if (code) return code === getNativeAsset() ? undefined : code;
  const digits = HexEncoding.toHex(name).toUpperCase();
  return digits.length <= CODE_DIGITS ? digits.padEnd(CODE_DIGITS, '0') : undefined;
}
