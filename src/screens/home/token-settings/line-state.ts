/**
 * What can be done with a token, by what is stored of its trust line.
 */
import type { TrustLine } from '#/storage/models/trust-line';

type Line = Pick<TrustLine, 'balance' | 'limit' | 'no_ripple' | 'obligation' | 'isLiquidityPoolToken'>;

/** The smallest amount that can be typed. */
const LEAST_AMOUNT = 0.000_000_01;

/** An issuer makes his tokens by sending them. */
export const canSend = ({ balance, obligation }: Line): boolean => obligation || Number(balance) >= LEAST_AMOUNT;

export const canExchange = (line: Line): boolean => !line.obligation && !line.isLiquidityPoolToken();

/** "rippling": others can move value through the line. "limit": it takes no more of the token. */
export function faultOf(line: Line): 'rippling' | 'limit' | undefined {
  if (!canExchange(line)) return undefined;
  if (!line.no_ripple) return 'rippling';
  return Number(line.limit) === 0 ? 'limit' : undefined;
}
