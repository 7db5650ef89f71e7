/**
 * Kinds of fields that contain a list. The ledger wraps each entry in an object with a single member, whose name is the
 * kind of the entry.
 */
import { FlagParser, InnerObjectTypes } from '#/ledger/model/flag-parser';
import { type Memo, MemoParser } from '#/ledger/model/memo-parser';
import { type AmountValue, readAmount, writeAmount } from './amount';
import type { Field, Json } from './field';
import { STArray } from './plain';

/** Skips entries that aren't wrapped. */
function listOf<Entry>(
  wrapper: string,
  decode: (entry: Json) => Entry | undefined,
  encode: (entry: Entry) => unknown = (entry) => entry,
): Field<Entry[]> {
  return {
    decode(stored, owner) {
      const entries = STArray.decode(stored, owner)?.flatMap((wrapped): Entry[] => {
        const entry = Object(wrapped)[wrapper];
        const decoded = typeof entry === 'object' && entry !== null ? decode(entry) : undefined;
        return decoded === undefined ? [] : [decoded];
      });
      return entries?.length ? entries : undefined;
    },
    encode: (entries, name, owner) =>
      STArray.encode(
        entries?.map((entry) => ({ [wrapper]: encode(entry) })),
        name,
        owner,
      ),
  };
}

/** The sender decides what is in the entries, so members may be missing or have a wrong type. */
const recordsOf = <Entry>(wrapper: string) => listOf(wrapper, (entry) => entry as Entry);

export const AuthAccounts = recordsOf<{ Account?: string }>('AuthAccount');

export const AuthorizeCredentials = recordsOf<{ Issuer?: string; CredentialType?: string }>('Credential');

export const SignerEntries = recordsOf<{ Account?: string; SignerWeight?: number; WalletLocator?: string }>(
  'SignerEntry',
);

export const Signers = recordsOf<{ Account?: string; SigningPubKey?: string; TxnSignature?: string }>('Signer');

export const PriceDataSeries = recordsOf<{
  BaseAsset?: string;
  QuoteAsset?: string;
  /** A whole number in hexadecimal digits. */
  AssetPrice?: string | number;
  Scale?: number;
}>('PriceData');

export interface HookParameter {
  HookParameterName?: string;
  HookParameterValue?: string;
}

export const HookParameters = listOf<HookParameter>('HookParameter', ({ HookParameterName, HookParameterValue }) => ({
  HookParameterName: HookParameterName as string | undefined,
  HookParameterValue: HookParameterValue as string | undefined,
}));

/** Write them in the form that `MemoParser.Encode` returns. */
export const Memos = listOf<Memo>('Memo', (memo) => MemoParser.Decode(memo));

export interface Remark {
  RemarkName?: string;
  RemarkValue?: string;
  /** Read as names, written as a number. */
  Flags?: Record<string, boolean> | number;
}

export const Remarks = listOf<Remark>('Remark', ({ RemarkName, RemarkValue, Flags }) => ({
  RemarkName: RemarkName as string | undefined,
  RemarkValue: RemarkValue as string | undefined,
  Flags: new FlagParser(InnerObjectTypes.Remark, typeof Flags === 'number' ? Flags : undefined).getInnerFlags(),
}));

export const Amounts = listOf<AmountValue>(
  'AmountEntry',
  ({ Amount }) => readAmount(Amount),
  (amount) => ({ Amount: writeAmount(amount) }),
);
