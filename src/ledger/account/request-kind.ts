/**
 * What a request asks to sign. Two kinds never reach the ledger: a sign-in, which only proves who someone is, and a claim,
 * which gives money out of a payment channel. Neither may ever pass for the other.
 */
export type Members = Record<string, unknown>;

export function requestKind(request: Members): 'transaction' | 'signIn' | 'claim' {
  const type = lowerCase(request.TransactionType);
  if (type === 'signin') return 'signIn';
  if (type === 'paymentchannelauthorize') return 'claim';
  if (type) return 'transaction';
  if (request.SignIn === true) return 'signIn';
  const command = lowerCase(request.command);
  if (command) return command === 'channel_authorize' ? 'claim' : 'transaction';
  return hasClaim(request) ? 'claim' : 'transaction';
}

/** Both spellings are in use. */
export function hasClaim({ channel, amount, Channel, Amount }: Members): boolean {
  return Boolean((channel && amount) || (Channel && Amount));
}

export function claimOf({ channel, amount, Channel, Amount }: Members): { channel: unknown; amount: unknown } {
  return channel && amount ? { channel, amount } : { channel: Channel, amount: Amount };
}

const lowerCase = (value: unknown) => (typeof value === 'string' ? value.toLowerCase() : value);
