/**
 * Finds the two assets behind each pool token.
 */
import { LoggerService } from '#/base/logger';
import { recordOf, textOf } from '#/base/unknown';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import type { SendOptions } from '#/platform/ledger-client';
import type { Currency } from '#/storage/models/currency';
import type { TrustLine } from '#/storage/models/trust-line';
import { AmmPairRepository, CurrencyRepository } from '#/storage/repositories';

const logger = LoggerService.createLogger('Account');

/** The assets of a pool never change, so each pool is requested only once. */
export async function updateAMMPairs(lines: Iterable<TrustLine>, sending: SendOptions): Promise<void> {
  // A pool counts as known once its pair is stored. One whose request failed has no pair, so the
  // next call asks for it again.
  const pools = [...lines].filter(
    (line) => line.isLiquidityPoolToken() && !AmmPairRepository.findOne({ id: line.currency?.id }),
  );
  const fail = (failure: unknown) => logger.error('Update amm pairs', failure);
  // Each request catches its own failure. One broken pool therefore neither stops the others nor
  // rejects the whole call, which would make the caller's refresh of the trust lines fail too.
  await Promise.all(pools.map((line) => updateAMMPair(line, sending).catch(fail)));
}

/**
 * The pool is looked up by the issuer of its token.
 */
async function updateAMMPair(line: TrustLine, sending: SendOptions): Promise<void> {
  const { id, issuer = '', currencyCode } = line.currency ?? {};
  const { amount, amount2, lp_token } = recordOf((await LedgerService.getAMMInfo(issuer, sending)).amm);
  const { currency, issuer: pool } = recordOf(lp_token);
  // An answer without a pool token ends here quietly. Nothing is stored, so the pool is asked for
  // again next time.
  if (currency === undefined) return;
  // The answer must describe the very token of this line, or the pair would be stored under the
  // wrong currency.
  if (currency !== currencyCode || pool !== issuer) throw new Error('Mismatch on lp_token data!');
  // Both assets must be readable before the pair is written, so half a pair is never stored.
  // `Promise.all` keeps the order of `amount` and `amount2`.
  const pairs = await Promise.all([amount, amount2].map(assetOf));
  await AmmPairRepository.upsert({ id, pairs, line });
}

/** A text is an amount of the native asset in drops. */
async function assetOf(amount: unknown): Promise<string | Currency> {
  if (typeof amount === 'string') return NetworkService.getNativeAsset();
  const issuer = textOf(recordOf(amount).issuer);
  const currencyCode = textOf(recordOf(amount).currency);
  if (!issuer || !currencyCode) throw new Error('The node told a pool without its assets.');
  // The id joins issuer and code, so the same code from two issuers gives two currencies.
  return CurrencyRepository.upsert({ id: `${issuer}.${currencyCode}`, issuer, currencyCode });
}
