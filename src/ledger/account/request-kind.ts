/**
 * Tells what a request asks to sign. Two kinds never reach the ledger: a sign-in, which only proves who somebody is,
 * and a claim, which takes money out of a payment channel. One must never be taken for the other, so each request is
 * checked once, before any member is removed from it.
 */
export type Members = Record<string, unknown>;

export function requestKind(request: Members): 'transaction' | 'signIn' | 'claim' {
  const type = lowerCase(request.TransactionType);
  if (type === 'signin') return 'signIn';
  if (type === 'paymentchannelauthorize') return 'claim';
  if (type) return 'transaction';
  const command = lowerCase(request.command);
  if (command) return command === 'channel_authorize' ? 'claim' : 'transaction';
  return hasClaim(request) ? 'claim' : 'transaction';
}

const lowerCase = (value: unknown) => (typeof value === 'string' ? value.toLowerCase() : value);

/** Requests use both spellings. */
export function hasClaim({ channel, amount, Channel, Amount }: Members): boolean {
  return Boolean((channel && amount) || (Channel && Amount));
}

export function claimOf({ channel, amount, Channel, Amount }: Members): { channel: unknown; amount: unknown } {
  return channel && amount ? { channel, amount } : { channel: Channel, amount: Amount };
}

/** The members of a sign-in that are signed. Its type is left out, because no ledger knows it. */
export function signInOf({ TransactionType: _, ...members }: Members): Members {
  return { ...members, SignIn: true };
}
