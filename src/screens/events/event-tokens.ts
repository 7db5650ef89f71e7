/**
 * The tokens that are shown for events without another party: the token of a pool, or the two tokens of an exchange
 * with oneself.
 */
import type { AmountValue } from '#/ledger/model/fields';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { BaseTransaction } from '#/ledger/model/transaction';
import { Payment } from '#/ledger/model/transactions/payment';
import type { TrustLine } from '#/storage/models/trust-line';
import { TrustLineRepository } from '#/storage/repositories';
import type { LedgerEvent } from './view-event';

export interface EventTokens {
  /** The tokens are shown instead of this address. */
  participant?: string;
  title: string;
  /** One token for a pool, two for an exchange. If the wallet doesn't hold a token, this is its currency code. */
  tokens: (TrustLine | string)[];
  isPool: boolean;
}

const poolTypes: unknown[] = ['AMMCreate', 'AMMDeposit', 'AMMWithdraw'];

export function tokensOf(item: LedgerEvent): EventTokens | undefined {
  if (!(item instanceof BaseTransaction)) return undefined;
  if (poolTypes.includes(item.TransactionType)) return tokenOfPool(item);
  return item instanceof Payment && item.Account === item.Destination ? pairOf(item) : undefined;
}

function tokenOfPool({ Meta }: BaseTransaction): EventTokens | undefined {
  const pools = Meta.nodes.flatMap(({ fields }) =>
    typeof fields.AMMID === 'string' && typeof fields.Account === 'string' ? [fields.Account] : [],
  );
  const [line] = pools.flatMap((pool) => TrustLineRepository.findBy('currency.issuer', pool)[0] ?? []);
  if (!line?.currency) return undefined;
  return {
    participant: line.currency.issuer,
    title: line.getFormattedCurrency(),
    tokens: [line],
    isPool: line.isLiquidityPoolToken(),
  };
}

function pairOf({ Account, SendMax, Amount, DeliverMin }: Payment): EventTokens | undefined {
  const amounts = [SendMax, Amount, DeliverMin].filter((amount) => amount?.currency);
  const different = new Map(amounts.map((amount) => [`${amount?.currency} ${amount?.issuer}`, amount]));
  if (different.size !== 2) return undefined;
  const tokens = [...different.values()].flatMap((amount) => (amount ? [lineOf(amount) ?? amount.currency] : []));
  const nameOf = (token: TrustLine | string) =>
    typeof token === 'string' ? NormalizeCurrencyCode(token) : token.getFormattedCurrency();
  return { participant: Account, title: tokens.map(nameOf).join(' / '), tokens, isPool: false };
}

const lineOf = ({ currency, issuer }: AmountValue): TrustLine | undefined =>
  issuer === undefined ? undefined : TrustLineRepository.findBy('currency.id', `${issuer}.${currency}`)[0];
