/**
 * What any transaction may carry.
 */
import type { Memo } from '#/ledger/model/memo-parser';
import type { BaseTransaction } from '#/ledger/model/transaction';
import { account, chips, list, type Rows, text } from './rows';

/** Type, format and data of each, as their writer wants them to be read. */
const memoText = (memos: Memo[]): string =>
  memos
    .map(({ MemoType, MemoFormat, MemoData }) =>
      [MemoType && `${MemoType}\n`, MemoFormat && `${MemoFormat}\n`, MemoData].filter(Boolean).join(''),
    )
    .join('');

export function sharedRows(item: BaseTransaction): Rows {
  const flags = Object.entries(item.Flags ?? {}).flatMap(([name, isSet]) => (isSet ? [name] : []));
  return [
    // Signs in the place of the account, and pays the fee.
    item.Delegate ? { kind: 'account', caption: 'Delegate', address: item.Delegate } : undefined,
    ...list(
      'global.hookParameters',
      item.HookParameters?.map(({ HookParameterName, HookParameterValue }) =>
        chips([HookParameterName, HookParameterValue]),
      ),
    ),
    text('global.networkId', item.NetworkID),
    text('global.operationLimit', item.OperationLimit),
    text('global.ticketSequence', item.TicketSequence),
    text('global.sequence', item.Sequence),
    ...list(
      'global.signers',
      item.Signers?.map(({ Account }) => account('global.signers', Account)),
    ),
    text('global.memo', item.Memos && (memoText(item.Memos) || undefined)),
    ...list(
      'global.flags',
      flags.map((name) => text('global.flags', name)),
    ),
  ];
}
