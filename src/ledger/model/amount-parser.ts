/**
 * Exact calculations with amounts of drops, native units and tokens.
 */

import { DROPS_PER_UNIT } from '#/base/drops';
import { term } from '#/base/foreign-text';
import { BigNumber } from '#/platform/decimal';

const decimalPattern = /^[+-]?\d+(?:\.\d*)?(?:e[+-]?\d+)?$/i;

/** Returns how much has to be sent for 1 to arrive, if the token's issuer takes this fee. */
const sentForOne = (percent: number) => new BigNumber(percent).dividedBy(100).plus(1);

export class AmountParser {
  amount: BigNumber;

  /** `value` is in whole drops unless `isDrops` is `false`. */
  constructor(value: string | number, isDrops = true) {
    if (!isDrops && typeof value === 'string' && !decimalPattern.test(value)) {
      throw new Error(`invalid value '${term(value)}', should be a number`);
    }
    this.amount = new BigNumber(value);
    if (isDrops && this.amount.toFixed().includes('.')) {
      throw new Error(`value '${term(this.amount.toFixed())}' has too many decimal places.`);
    }
  }

  dropsToNative(): this {
    this.amount = this.amount.dividedBy(DROPS_PER_UNIT);
    return this;
  }

  nativeToDrops(): this {
    this.amount = this.amount.times(DROPS_PER_UNIT).decimalPlaces(0, BigNumber.ROUND_HALF_UP);
    return this;
  }

  /** Adds the fee of the token's issuer, in percent. The result must be sent for the amount to arrive. */
  withTransferRate(percent = 0): this {
    this.amount = this.amount.times(sentForOne(percent));
    return this;
  }

  /** Subtracts the fee. The result is what arrives if the amount is sent. */
  withoutTransferRate(percent = 0): this {
    this.amount = this.amount.dividedBy(sentForOne(percent));
    return this;
  }

  toString(): string {
    return this.amount.decimalPlaces(20, BigNumber.ROUND_HALF_UP).toFixed();
  }

  toFixed(): string {
    return this.amount.toFixed();
  }

  toNumber(): number {
    return this.amount.toNumber();
  }
}
