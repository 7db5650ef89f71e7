/**
 * The link by which somebody is asked for a payment. Whoever opens or scans it pays to the account.
 */
import { HOSTNAME } from '#/base/endpoints';
import { usualNetwork } from '#/services/links/read-text';

interface PaymentRequest {
  address: string;
  /** Decimal text. Without one, or with 0, the payer decides. */
  amount?: string;
  /** Key of the network. */
  network: string;
  /** Without one it is the network's own asset. */
  token?: { issuer: string; currency: string };
}

export function requestLink({ address, amount, network, token }: PaymentRequest): string {
  const params = new URLSearchParams();
  const hasAmount = Number(amount) > 0;
  if (amount && hasAmount) params.set('amount', amount);
  if (network !== usualNetwork || hasAmount) params.set('network', network);
  if (token) {
    params.set('issuer', token.issuer);
    params.set('currency', token.currency);
  }
  return `https://${HOSTNAME}/detect/request:${address}${params.size > 0 ? `?${params}` : ''}`;
}
