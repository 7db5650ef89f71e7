import type { Asset } from '#/ledger/model/fields';
import type { Account } from '#/storage/models/account';
import type { TrustLine } from '#/storage/models/trust-line';

/** The account's trust line for a token. */
export const findLine = ({ lines }: Account, { currency, issuer }: Partial<Asset>): TrustLine | undefined =>
  lines?.find(({ currency: held }) => held?.issuer === issuer && held?.currencyCode === currency);
