/**
 * A trust line as one of its two accounts sees it. The ledger has one entry for both, in which one account is the low
 * one.
 */
import type { BigNumber } from '#/platform/decimal';
import { findAccount } from './accounts';
import { decimal, tokenText } from './amounts';
import type { RippleState } from './entries';
import { accountFlags, has, lineFlags, withFlag } from './flags';
import { isLower, lineKey } from './keys';
import type { View } from './view';

type LineFlag = keyof typeof lineFlags;

/** The issuer of balances in the entry. It has no meaning, but each token amount needs an issuer. */
const nobody = 'rrrrrrrrrrrrrrrrrrrrBZbvji';

export class TrustLine {
  private constructor(
    private readonly view: View,
    readonly entry: RippleState,
    private readonly own: string,
    readonly peer: string,
  ) {}

  static find(view: View, own: string, peer: string, currency: string): TrustLine | undefined {
    const entry = view.find('RippleState', lineKey(own, peer, currency));
    return entry && new TrustLine(view, entry, own, peer);
  }

  static create(view: View, own: string, peer: string, currency: string): TrustLine {
    const [low, high] = isLower(own, peer) ? [own, peer] : [peer, own];
    const entry: RippleState = {
      LedgerEntryType: 'RippleState',
      Flags: 0,
      Balance: { currency, issuer: nobody, value: '0' },
      LowLimit: { currency, issuer: low, value: '0' },
      HighLimit: { currency, issuer: high, value: '0' },
      LowNode: '0',
      HighNode: '0',
    };
    view.set(lineKey(own, peer, currency), entry);
    const line = new TrustLine(view, entry, own, peer);
    line.fromPeer.setFlag('noRipple', !line.fromPeer.ripplesByDefault);
    return line;
  }

  get fromPeer(): TrustLine {
    return new TrustLine(this.view, this.entry, this.peer, this.own);
  }

  /** How many tokens of the peer the account holds. If negative, the peer holds tokens of the account. */
  get balance(): BigNumber {
    const { value } = this.entry.Balance;
    return this.isLow ? decimal(value) : decimal(value).negated();
  }

  set balance(value: BigNumber) {
    this.entry.Balance.value = tokenText(this.isLow ? value : value.negated());
  }

  get limit(): BigNumber {
    return decimal(this.limits.value);
  }

  set limit(value: BigNumber) {
    this.limits.value = tokenText(value);
  }

  has(flag: LineFlag): boolean {
    return has(this.entry.Flags, this.bitOf(flag));
  }

  setFlag(flag: LineFlag, isSet: boolean): void {
    this.entry.Flags = withFlag(this.entry.Flags, this.bitOf(flag), isSet);
  }

  /** 0 deletes a value, and `undefined` leaves it unchanged. */
  setQuality(incoming?: number, outgoing?: number): void {
    const side = this.isLow ? 'Low' : 'High';
    if (incoming !== undefined) this.entry[`${side}QualityIn`] = incoming || undefined;
    if (outgoing !== undefined) this.entry[`${side}QualityOut`] = outgoing || undefined;
  }

  private get ripplesByDefault(): boolean {
    return has(findAccount(this.view, this.own)?.Flags ?? 0, accountFlags.defaultRipple);
  }

  /**
   * Call it after each change. It updates who pays a reserve for the line, and deletes a line that neither side needs.
   */
  settle(): void {
    const sides = [this, this.fromPeer];
    for (const side of sides) side.settleReserve();
    const isUnused = sides.every((side) => !side.has('reserve')) && this.balance.isZero();
    if (isUnused) this.view.delete(lineKey(this.own, this.peer, this.entry.Balance.currency));
  }

  private settleReserve(): void {
    const { LowQualityIn, LowQualityOut, HighQualityIn, HighQualityOut } = this.entry;
    const hasQuality = this.isLow ? LowQualityIn || LowQualityOut : HighQualityIn || HighQualityOut;
    const isWanted =
      this.limit.gt(0) ||
      this.balance.gt(0) ||
      this.has('freeze') ||
      this.has('noRipple') === this.ripplesByDefault ||
      Boolean(hasQuality);
    if (isWanted === this.has('reserve')) return;
    this.setFlag('reserve', isWanted);
    const account = findAccount(this.view, this.own);
    if (account) account.OwnerCount += isWanted ? 1 : -1;
  }

  private get isLow(): boolean {
    return this.entry.LowLimit.issuer === this.own;
  }

  private get limits() {
    return this.isLow ? this.entry.LowLimit : this.entry.HighLimit;
  }

  private bitOf(flag: LineFlag): number {
    return this.isLow ? lineFlags[flag] : lineFlags[flag] << 1;
  }
}
