/**
 * Memos between what people type and read, and the hexadecimal texts of the ledger.
 */
import { HexEncoding } from '#/base/strings';

/** Decoded or as the ledger keeps it, all in hexadecimal digits. */
export interface Memo {
  MemoData?: string;
  MemoFormat?: string;
  MemoType?: string;
}

/** Whole bytes: half of one can't be signed. */
const BinaryRegex = /^[ \t]*(?:0x)?((?:[0-9a-f]{2}){10,})[ \t]*$/i;
const BINARY = 'application/x-binary';

const toHex = (text: string) => HexEncoding.toHex(text).toUpperCase();

const decoded = (hex: unknown) => (typeof hex === 'string' && hex ? HexEncoding.toUTF8(hex) : undefined);

export const MemoParser = {
  /** Long runs of hexadecimal digits are taken for a reference to something binary. */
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
