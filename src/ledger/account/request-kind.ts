/**
 * What a request asks to sign. Two kinds never reach the ledger: a sign-in, which only proves who someone is, and a claim,
 * which gives money out of a payment channel. Neither may ever pass for the other, so this is asked once for each request,
 * before anything is taken off it.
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

/** Both spellings are in use. */
export function hasClaim({ channel, amount, Channel, Amount }: Members): boolean {
  return Boolean((channel && amount) || (Channel && Amount));
}

export function claimOf({ channel, amount, Channel, Amount }: Members): { channel: unknown; amount: unknown } {
  return channel && amount ? { channel, amount } : { channel: Channel, amount: Amount };
}

/** What is signed of a sign-in: no ledger knows its type. */
export function signInOf({ TransactionType: _, ...members }: Members): Members {
  return { ...members, SignIn: true };
}
