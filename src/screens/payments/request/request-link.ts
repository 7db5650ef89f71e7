/**
 * Builds the link that asks somebody for a payment. People who open or scan it pay to the account.
 */
import { HOSTNAME } from '#/base/endpoints';
import { usualNetwork } from '#/services/links/read-text';
import type { TokenId } from '#/storage/models/currency';

interface PaymentRequest {
  address: string;
  /** A decimal text. Without an amount, or with 0, the payer decides how much he pays. */
  amount?: string;
  /** The key of the network. */
  network: string;
  /** Without a token, the payment is in the network's own asset. */
  token?: TokenId;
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
