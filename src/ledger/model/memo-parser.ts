/**
 * Converts memos between the text that people type and read, and the ledger's hexadecimal form.
 */
import { HexEncoding } from '#/base/strings';

/** A memo, either decoded or in the ledger's form with hexadecimal texts. */
export interface Memo {
  MemoData?: string;
  MemoFormat?: string;
  MemoType?: string;
}

/** Matches complete bytes only, because half a byte can't be signed. */
const BinaryRegex = /^[ \t]*(?:0x)?((?:[0-9a-f]{2}){10,})[ \t]*$/i;
const BINARY = 'application/x-binary';

const toHex = (text: string) => HexEncoding.toHex(text).toUpperCase();

const decoded = (hex: unknown) => (typeof hex === 'string' && hex ? HexEncoding.toUTF8(hex) : undefined);

export const MemoParser = {
  /** A long text of hexadecimal digits is stored as binary data. */
  Encode(text: string): Required<Memo> {
    const digits = text.trim().match(BinaryRegex)?.[1];
    return digits
      ? { MemoData: digits, MemoFormat: toHex(BINARY), MemoType: toHex('Reference') }
      : { MemoData: toHex(text), MemoFormat: toHex('text/plain'), MemoType: toHex('Description') };
  },

  Decode({ MemoData, MemoFormat, MemoType }: Memo): Memo {
    const format = decoded(MemoFormat);
    const memo = {
      MemoData: format === BINARY ? MemoData : decoded(MemoData),
      MemoFormat: format,
      MemoType: decoded(MemoType),
    };
    return Object.fromEntries(Object.entries(memo).filter(([, value]) => value !== undefined));
  },
};
