/**
 * Decides whether people see a name that others have given to an address. Strangers could pretend to be somebody whom
 * the user knows.
 */
import { AppConfig } from '#/base/constants';
import { Localize } from '#/base/localize';
import { hasSameLetters, looksLike, looksLikeAddress, showsAddress } from '#/base/look-alikes';
import { AccountRepository, ContactRepository } from '#/storage/repositories';
import { contactOf } from './contact-of';

/** People could take these for the sign of a verified owner. */
const checkMarks = /[✓✔✅☑🗸🗹]\ufe0f?/gu;

interface Owner {
  address: string;
  /** Set if the name belongs to this tag only, and not to the whole address. */
  tag?: number;
  /** `true` if the backend has checked who the owner is. */
  isVerified?: boolean;
}

/** Returns `undefined` if people could take the owner for somebody else. */
export function nameByOthers(name: string | undefined, { address, tag, isVerified }: Owner): string | undefined {
  if (!name || looksLikeAddress(name)) return undefined;
  // A stranger called "Kelvo Support" would seem to be from the maker of the app.
  const mayBeMaker = isVerified || address === AppConfig.feeAccount;
  if (!mayBeMaker && wordsOf(name).some((word) => looksLike(word, AppConfig.appName))) return undefined;
  const bare = withoutBadges(withoutRemark(name));
  const isOwner = (known: { address: string }) => known.address === address;
  // A verified business may have several addresses, and writes its name in the same letters everywhere.
  const isTooLike = (one: string, other: string) =>
    looksLike(one, other) && !(isVerified && hasSameLetters(one, other));
  const imitates = (known: { address: string; name: string }) =>
    showsAddress(name, known.address) || isTooLike(name, known.name) || isTooLike(bare, withoutRemark(known.name));
  const accounts = AccountRepository.getAccounts().filter((account) => !isOwner(account));
  const contacts = ContactRepository.findAll().filter(
    (contact) => !isOwner(contact) || (tag !== undefined && contactOf(contact.address, tag)?.id !== contact.id),
  );
  const isTaken = contacts.some(imitates) || accounts.some(({ address, label }) => imitates({ address, name: label }));
  if (isTaken) return undefined;
  return isVerified ? name : name.replace(checkMarks, '').trim() || undefined;
}

/** Leaves out what is in brackets or behind a sign, as in "Mum (new phone)", "Mum, new phone" or "Mum - new". */
const withoutRemark = (name: string): string =>
  name.replace(/\p{Ps}[^\p{Pe}]*\p{Pe}?/gu, ' ').replace(/(?:[,;:|]|\s(?![&+])[\p{P}\p{S}]).*/u, '');

const wordsOf = (name: string): string[] => name.split(/[^\p{L}\p{M}\p{N}]+/u);

/** Leaves out the words of the wallet's own badges, as in "Mum ✓ Contact". */
function withoutBadges(name: string): string {
  const badges = [Localize.t('global.contact'), Localize.t('global.verified')];
  return wordsOf(name)
    .filter((word) => !badges.some((badge) => looksLike(word, badge)))
    .join(' ');
}
