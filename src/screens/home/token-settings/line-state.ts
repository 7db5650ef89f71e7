/**
 * Tells what people can do with a token, from the stored data of its trust line.
 */
import type { TrustLine } from '#/storage/models/trust-line';

type Line = Pick<TrustLine, 'limit' | 'no_ripple' | 'obligation' | 'isLiquidityPoolToken'>;

export const canExchange = (line: Line): boolean => !line.obligation && !line.isLiquidityPoolToken();

/**
 * Returns the fault of a trust line. "rippling": payments of others can pass through it. "limit": it can't receive more
 * of the token.
 */
export function faultOf(line: Line): 'rippling' | 'limit' | undefined {
  if (!canExchange(line)) return undefined;
  if (!line.no_ripple) return 'rippling';
  return Number(line.limit) === 0 ? 'limit' : undefined;
}
