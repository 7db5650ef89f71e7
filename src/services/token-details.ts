/**
 * Updates the stored names and pictures of tokens with those of the backend.
 */
import { CurrencyRepository } from '#/storage/repositories';
import type { CuratedParty, CuratedToken } from './backend-replies';
import { nameByOthers } from './name-by-others';

/** A party may have several issuers, and two of them a token with the same code. */
export const tokenOf = ({ currencies }: CuratedParty, issuer: string, code: string): CuratedToken | undefined =>
  currencies.find((token) => token.issuer === issuer && token.currency === code);

/**
 * Only calls `askForParties` if there are stored tokens of the issuer. Tokens that the backend no longer lists lose
 * their names.
 */
export async function storeTokenDetails(
  issuer: string,
  askForParties: () => Promise<CuratedParty[] | undefined>,
): Promise<void> {
  const stored = [...CurrencyRepository.findBy('issuer', issuer)];
  if (stored.length === 0) return;
  const parties = await askForParties();
  if (!parties) throw new Error('The answer names no tokens.');
  const party = parties.find(({ currencies }) => currencies.some((token) => token.issuer === issuer));

  for (const currency of stored) {
    const token = party && tokenOf(party, issuer, currency.currencyCode);
    const details = {
      name: token?.name ?? '',
      avatarUrl: token?.avatar ?? '',
      issuerAvatarUrl: party?.avatar ?? '',
      issuerName: nameByOthers(party?.name, { address: issuer, isVerified: true }) ?? '',
      shortlist: token?.shortlist === 1,
      kipletIdentifier: token?.kiplet_identifier ?? '',
    };
    const { id } = currency;
    const isCurrent = Object.entries(details).every(
      ([name, value]) => currency[name as keyof typeof details] === value,
    );
    if (isCurrent) await CurrencyRepository.update({ id, updatedAt: new Date() });
    else await CurrencyRepository.updateCurrencyDetails({ id, ...details, updatedAt: new Date() });
  }
}
