/**
 * Calculates the three fees from which people choose, based on the node's answer.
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
  /** The drops for all hooks that the transaction runs. Each level includes them. */
  feeHooks: number;
  suggested: FeeType;
}

/** All fees are in drops. */
const MINIMUM_BASE_FEE = 12;
/** The higher the weight of a level, the more it adds to the base fee. */
const LEVELS: [FeeType, weight: number][] = [
  ['LOW', 0],
  ['MEDIUM', 4],
  ['HIGH', 8],
];

/**
 * Encodes the transaction so that the node can calculate its price. The key for its signature is public, so no ledger
 * would accept it.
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
 * `typeFee` is the minimum for the transaction's type, and raises all levels by the same amount. Some nodes include the
 * hooks in the base fee of a transaction. `ledgerFee`, the ledger's own base fee, shows how much of it is for hooks.
 */
export function NormalizeFeeDataSet(reply: unknown, typeFee = 0, ledgerFee = Number.POSITIVE_INFINITY): FeeLevels {
  if (typeof reply !== 'object' || reply === null) {
    throw new Error('NormalizeFeeDataSet required a valid fee data set!');
  }
  const { drops, fee_hooks_feeunits } = recordOf(reply);
  const { base_fee, minimum_fee, open_ledger_fee } = recordOf(drops);
  const asked = numberOf(base_fee) ?? 0;
  // When the ledger is busy, nodes refuse transactions that only pay the usual fee.
  const least = Math.max(asked, numberOf(minimum_fee) ?? 0);
  const crowd = least - asked;
  const priced = numberOf(fee_hooks_feeunits);
  const base = Math.max(MINIMUM_BASE_FEE, (priced === undefined ? asked : Math.min(asked, ledgerFee)) + crowd);
  // A busy ledger multiplies the usual fee of each type. A price that includes hooks can't show that factor.
  const multiple = priced === undefined && asked > 0 ? least / asked : 1;
  const withoutHooks = Math.max(base, Math.ceil(typeFee * multiple));
  const feeHooks = priced === undefined ? 0 : Math.max(0, Math.max(priced, asked) + crowd - withoutHooks);
  const surcharge = withoutHooks - base + feeHooks;
  return {
    availableFees: LEVELS.map(([type, weight]) => {
      const fee = level(base, weight).plus(surcharge);
      // When ledgers are full, transactions that pay less than this wait, and may expire.
      const immediate = type === 'HIGH' ? (numberOf(open_ledger_fee) ?? 0) : 0;
      return { type, value: BigNumber.max(fee, immediate).toFixed(0, BigNumber.ROUND_UP) };
    }),
    feeHooks,
    suggested: 'LOW',
  };
}

/**
 * Keeps the fee that people have seen, as long as the ledger accepts it. Otherwise returns the present fee of the same
 * level.
 */
export function renewLevel(shown: FeeLevel, { availableFees }: FeeLevels): FeeLevel {
  const suffices = availableFees.some(({ value }) => Number(shown.value) >= Number(value));
  return (!suffices && availableFees.find(({ type }) => type === shown.type)) || shown;
}

/**
 * The higher the base fee, the smaller is the part that the levels add. The result is rounded up to half of its first
 * digit's value.
 */
function level(base: number, weight: number): BigNumber {
  if (weight === 0) return new BigNumber(base);
  const step = new BigNumber(10).pow(Math.trunc(base).toString().length - 1).times(0.5);
  const multiplier = new BigNumber(100).plus(weight ** (2.1 - base * 0.000005));
  return new BigNumber(base).div(100).times(multiplier).div(step).integerValue(BigNumber.ROUND_CEIL).times(step);
}

/** The fee of these types is the reserve for one object. */
const dearTypes = ['AccountDelete', 'AMMCreate', 'LedgerStateFix', 'VaultCreate'];

/** Returns the fee that the ledger wants for some types instead of the base fee. */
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
