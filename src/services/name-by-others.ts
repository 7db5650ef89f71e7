/**
 * Decides whether people see a name that others have given to an address. Strangers could pretend to be somebody whom
 * the user knows.
 */
import { AppConfig } from '#/base/constants';
import { Localize } from '#/base/localize';
import { hasSameLetters, holds, looksLike, looksLikeAddress, showsAddress } from '#/base/look-alikes';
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
  if (!mayBeMaker && name.match(word)?.some((found) => holds(found, AppConfig.appName))) return undefined;
  const isOwner = (known: { address: string }) => known.address === address;
  // A verified business may have several addresses, and writes its name in the same letters everywhere.
  const isTooLike = (one: string, other: string) =>
    looksLike(one, other) && !(isVerified && hasSameLetters(one, other));
  const bare = withoutRemark(withoutBadges(name));
  const imitates = (known: { address: string; name: string }) =>
    showsAddress(name, known.address) || isTooLike(name, known.name) || isTooLike(bare, withoutRemark(known.name));
  const contacts = ContactRepository.findAll().filter(
    (contact) => !isOwner(contact) || (tag !== undefined && contactOf(contact.address, tag)?.id !== contact.id),
  );
  const accounts = AccountRepository.getAccounts().filter((account) => !isOwner(account));
  const known = [...contacts, ...accounts.map(({ address, label: name }) => ({ address, name }))];
  if (known.some(imitates)) return undefined;
  return isVerified ? name : name.replace(checkMarks, '').trim() || undefined;
}

/**
 * Leaves out what follows the name, as in "Mum (new phone)", "Mum, new phone", "Mum - new", "Mum 2" or "Mum2". More digits
 * without a space belong to a name, such as "anna1985".
 */
const withoutRemark = (name: string): string =>
  name
    .replace(/\p{Ps}[^\p{Pe}]*\p{Pe}?/gu, ' ')
    .replace(/(?<=\S.*)(?:[,;:|]|\s(?![&+])[\p{P}\p{S}]).*/u, '')
    .replace(/(?<=\S)(?:\s+\p{N}+|(?<!\p{N})\p{N})\s*$/u, '');

const word = /[\p{L}\p{M}\p{N}]+/gu;

/** Leaves out the words of the wallet's own badges, as in "Mum ✓ Contact" or "Contact: Mum". */
function withoutBadges(name: string): string {
  const badges = [Localize.t('global.contact'), Localize.t('global.verified')];
  return name.replace(word, (found) => (badges.some((badge) => looksLike(found, badge)) ? '' : found));
}
