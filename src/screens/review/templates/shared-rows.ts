/**
 * Rows for members that any transaction may have.
 */
import { FlagParser } from '#/ledger/model/flag-parser';
import type { Memo } from '#/ledger/model/memo-parser';
import type { BaseTransaction } from '#/ledger/model/transaction';
import { movesOf, wholeBalance } from '#/ledger/model/transactions/moves';
import { dateOfLedger } from '#/screens/review/ledger-date';
import { account, chips, list, type Rows, type TemplateRow, type Told, text } from './rows';

/** Joins the memos without a separator. Only a type or a format ends its line. */
const memoText = (memos: Memo[]): string =>
  memos
    .map(({ MemoType, MemoFormat, MemoData }) =>
      [MemoType && `${MemoType}\n`, MemoFormat && `${MemoFormat}\n`, MemoData].filter(Boolean).join(''),
    )
    .join('');

export const memos = ({ Memos }: BaseTransaction): TemplateRow | undefined =>
  text('global.memo', Memos && (memoText(Memos) || undefined));

/** Flags that all types have. Nodes don't repeat them for each type. */
const commonFlags = { tfFullyCanonicalSig: 0x80000000, tfInnerBatchTxn: 0x40000000 };

/**
 * Returns the names of the flags that are set. Bits that the network has no name for are returned as one hexadecimal
 * number.
 */
function flagNames({ Flags = {}, Type, _tx }: BaseTransaction): string[] {
  const names = Object.keys(Flags).filter((name) => Flags[name]);
  const named = names.length > 0 ? new FlagParser(Type).set(Flags) : 0;
  let others = (Number(_tx.Flags ?? 0) & ~named) >>> 0;
  for (const [name, bit] of Object.entries(commonFlags)) {
    if (!(others & bit)) continue;
    names.push(name);
    others = (others & ~bit) >>> 0;
  }
  return others ? [...names, `0x${others.toString(16).toUpperCase()}`] : names;
}

/** Anybody who has the signature can submit it until this ledger. */
const lastLedger = (index: number): TemplateRow => ({
  kind: 'text',
  caption: 'LastLedgerSequence',
  text: [index, dateOfLedger(index)].filter(Boolean).join('\n'),
});

/** Names what may leave the account without any limit but its balance, because the transaction has no amount for it. */
export const openAmounts = (item: BaseTransaction): Rows =>
  list(
    'global.sendMax',
    movesOf(item).flatMap(({ amounts }) => amounts.map((each) => text('global.sendMax', wholeBalance(each)))),
  );

export function sharedRows(item: BaseTransaction): Told<BaseTransaction> {
  const flags = flagNames(item);
  return {
    notice: openAmounts(item),
    // The delegate signs in place of the account, and pays the fee.
    Delegate: item.Delegate ? { kind: 'account', caption: 'Delegate', address: item.Delegate } : undefined,
    HookParameters: list(
      'global.hookParameters',
      item.HookParameters?.map(({ HookParameterName, HookParameterValue }) =>
        chips([HookParameterName, HookParameterValue]),
      ),
    ),
    NetworkID: text('global.networkId', item.NetworkID),
    OperationLimit: text('global.operationLimit', item.OperationLimit),
    TicketSequence: text('global.ticketSequence', item.TicketSequence),
    Sequence: text('global.sequence', item.Sequence),
    LastLedgerSequence: item.LastLedgerSequence ? lastLedger(item.LastLedgerSequence) : undefined,
    Signers: list(
      'global.signers',
      item.Signers?.map(({ Account }) => account('global.signers', Account)),
    ),
    Memos: memos(item),
    Flags: list(
      'global.flags',
      flags.map((name) => text('global.flags', name)),
    ),
  };
}
