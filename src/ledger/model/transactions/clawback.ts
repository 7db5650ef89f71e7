/**
 * Takes tokens back from their holder. Only their issuer can do this.
 */
import { direction, type Explanation, factor } from '#/ledger/model/explanation';
import { AccountID, Amount } from '#/ledger/model/fields';
import { transaction } from '#/ledger/model/transaction';
import { movedAmount } from './outcome';

export class Clawback extends transaction('Clawback', { Amount, Holder: AccountID }) {
  /**
   * The amount of a token has its holder in place of the issuer. For multi-purpose tokens, the holder is a separate
   * member.
   */
  get TokenHolder(): string | undefined {
    return this.Holder ?? this.Amount?.issuer;
  }
}

export const ClawbackInfo: Explanation<Clawback> = {
  label: 'events.clawback',
  end: ({ TokenHolder }) => ({ address: TokenHolder }),
  factor(item, viewer) {
    const { Account, Amount, TokenHolder, TransactionResult } = item;
    const moved = movedAmount(item, Amount, TokenHolder);
    if (!moved) return [];
    const { issuer: _, ...amount } = moved;
    const sides = { payer: TokenHolder, payee: Account };
    return [factor(amount, 'IMMEDIATE_EFFECT', TransactionResult.success ? direction(viewer, sides) : undefined)];
  },
};
