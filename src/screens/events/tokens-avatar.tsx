/*
 * Draws a lone token object with a border; a string, several tokens or an empty list go to
 * `TokenAvatar` as a pair.
 */
import { TokenAvatar } from '#/screens/components/token-avatar/token-avatar';
import type { EventTokens } from './event-tokens';

export function TokensAvatar({ tokens: { tokens }, size }: { tokens: EventTokens; size: number }) {
  const [token] = tokens;
  return tokens.length === 1 && typeof token !== 'string' ? (
    <TokenAvatar border size={size} token={token} />
  ) : (
    <TokenAvatar size={size} tokenPair={tokens} />
  );
}
