/**
 * The three fees that a transaction may be signed with, worked out from what the node asks for.
 */

import { numberOf, recordOf, recordsOf } from '#/base/unknown';
import { derive } from '#/ledger/account/derive';
import { sign } from '#/ledger/account/sign';
import type { XrplDefinitionsBase } from '#/ledger/codec';
import { needsNetworkId } from '#/ledger/codec/network-id';
import { BigNumber } from '#/platform/decimal';

export type FeeType = 'LOW' | 'MEDIUM' | 'HIGH';

export interface FeeLevel {
  type: FeeType;
  /** Whole drops. */
  value: string;
}

export interface FeeLevels {
  availableFees: FeeLevel[];
  /** Drops for the hooks that the transaction sets off. They are part of each level. */
  feeHooks: number;
  suggested: FeeType;
}

/** All fees are in drops. */
const MINIMUM_BASE_FEE = 12;
/** How far a level lies above the base fee. */
const LEVELS: [FeeType, exponent: number][] = [
  ['LOW', 0],
  ['MEDIUM', 4],
  ['HIGH', 8],
];

/**
 * The transaction as a blob that the node can price. It is signed with a key that anyone may know: the ledger would
 * refuse it.
 */
export function PrepareTxForHookFee(transaction: object, definitions: XrplDefinitionsBase, networkId: number): string {
  if (typeof transaction !== 'object' || transaction === null) {
    throw new Error('PrepareTxForHookFee requires a json transaction to calculate the fee for');
  }
  const copy: Record<string, unknown> = { ...transaction, Fee: '0', SigningPubKey: '' };
  copy.Sequence ??= 0;
  if (needsNetworkId(networkId)) copy.NetworkID ??= networkId;
  if (copy.TransactionType === 'Payment') copy.Amount ||= '0';
  return sign(copy, derive.passphrase('fee estimation'), definitions).signedTransaction;
}

/**
 * The least that is asked for the transaction's type raises all levels alike. Some nodes count the hooks in the base fee
 * of a transaction that they have priced: the ledger's own base fee tells what is theirs.
 */
export function NormalizeFeeDataSet(reply: unknown, typeFee = 0, ledgerFee = Number.POSITIVE_INFINITY): FeeLevels {
  if (typeof reply !== 'object' || reply === null) {
    throw new Error('NormalizeFeeDataSet required a valid fee data set!');
  }
  const { drops, fee_hooks_feeunits } = recordOf(reply);
  const { base_fee, minimum_fee } = recordOf(drops);
  const asked = numberOf(base_fee) ?? 0;
  // In a crowd, nodes turn away what pays no more than usual.
  const least = Math.max(asked, numberOf(minimum_fee) ?? 0);
  const crowd = least - asked;
  const priced = numberOf(fee_hooks_feeunits);
  const base = Math.max(MINIMUM_BASE_FEE, (priced === undefined ? asked : Math.min(asked, ledgerFee)) + crowd);
  // They want the same multiple of what is usual for the type. A price with hooks is no such measure.
  const multiple = priced === undefined && asked > 0 ? least / asked : 1;
  const withoutHooks = Math.max(base, Math.ceil(typeFee * multiple));
  const feeHooks = priced === undefined ? 0 : Math.max(0, Math.max(priced, asked) + crowd - withoutHooks);
  const surcharge = withoutHooks - base + feeHooks;
  return {
    availableFees: LEVELS.map(([type, exponent]) => ({
      type,
      value: level(base, exponent).plus(surcharge).toFixed(0, BigNumber.ROUND_UP),
    })),
    feeHooks,
    suggested: 'LOW',
  };
}

/** What was shown counts as long as the ledger takes it. Otherwise it is the same level as it costs now. */
export function renewLevel(shown: FeeLevel, { availableFees }: FeeLevels): FeeLevel {
  const suffices = availableFees.some(({ value }) => Number(shown.value) >= Number(value));
  return (!suffices && availableFees.find(({ type }) => type === shown.type)) || shown;
}

/** The higher the base fee, the less the levels add to it. They are rounded up to half of its leading place. */
function level(base: number, exponent: number): BigNumber {
  if (exponent === 0) return new BigNumber(base);
  const step = new BigNumber(10).pow(Math.trunc(base).toString().length - 1).times(0.5);
  const multiplier = new BigNumber(100).plus(exponent ** (2.1 - base * 0.000005));
  return new BigNumber(base).div(100).times(multiplier).div(step).integerValue(BigNumber.ROUND_CEIL).times(step);
}

/** These cost as much as the reserve for one object. */
const dearTypes = ['AccountDelete', 'AMMCreate', 'LedgerStateFix', 'VaultCreate'];

/** What the ledger asks for some types instead of the base fee. */
export function feeOfType(transaction: object | undefined, baseFee: number, ownerReserve: number): number {
  const { TransactionType, Fulfillment, RawTransactions, BatchSigners } = recordOf(transaction);
  if (dearTypes.includes(String(TransactionType))) return ownerReserve;
  const base = Math.max(MINIMUM_BASE_FEE, baseFee);
  if (TransactionType === 'Batch') {
    const signatures = recordsOf(BatchSigners).map(({ BatchSigner }) => recordsOf(recordOf(BatchSigner).Signers));
    const units = signatures.reduce((sum, { length }) => sum + (length || 1), 2);
    return recordsOf(RawTransactions)
      .map(({ RawTransaction }) => Math.max(base, feeOfType(recordOf(RawTransaction), baseFee, ownerReserve)))
      .reduce((sum, fee) => sum + fee, units * base);
  }
  if (TransactionType !== 'EscrowFinish' || typeof Fulfillment !== 'string' || !Fulfillment) return 0;
  const bytes = Fulfillment.length / 2;
  return base * (33 + Math.floor(bytes / 16));
}
