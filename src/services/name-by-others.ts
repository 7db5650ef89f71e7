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
  const words = name.replace(makersDomain, '').match(word) ?? [];
  if (!mayBeMaker && words.some((found) => holds(found, AppConfig.appName))) return undefined;
  const isOwner = (known: { address: string }) => known.address === address;
  // A verified business may have several addresses, and writes its name in the same letters everywhere.
  const isTooLike = (one: string, other: string) =>
    looksLike(one, other) && !(isVerified && hasSameLetters(one, other));
  const imitates = imitationBy(name, isTooLike);
  const contacts = ContactRepository.findAll().filter(
    (contact) => !isOwner(contact) || (tag !== undefined && contactOf(contact.address, tag)?.id !== contact.id),
  );
  const accounts = AccountRepository.getAccounts().filter((account) => !isOwner(account));
  const known = [...contacts, ...accounts.map(({ address, label: name }) => ({ address, name }))];
  if (known.some((other) => showsAddress(name, other.address) || imitates(other.name))) return undefined;
  return isVerified ? name : name.replace(checkMarks, '').trim() || undefined;
}

/** Matches the end of a payment pointer such as "bob$kelvo.me". Its owner is a customer of the maker. */
const makersDomain = new RegExp(`(?<=.)\\$${AppConfig.appName}\\.[a-z]+$`, 'i');

/** Returns a function that tells whether people could take the name for a known one, or for that with a remark. */
export function imitationBy(name: string, isTooLike = looksLike): (known: string) => boolean {
  const own = readings(withoutBadges(name));
  return (known) => {
    const others = readings(known);
    return (
      isTooLike(name, known) ||
      own.some((reading) => isTooLike(reading, others[0])) ||
      others.some((reading) => isTooLike(own[0], reading))
    );
  };
}

/** Matches a comma or colon in any script, and an opening quotation mark. */
const separator = /(?![.!?])[|\p{Terminal_Punctuation}]|\s["'„‚\p{Pi}\p{Pf}]/u;

/**
 * Leaves out what follows the name, as in "Mum (new phone)", "Mum - new", "Mum 2" or "Mum2". After a comma, there may be a
 * remark or a first name. So "Smith, Carol" can also be read as "Carol Smith" or "Smith", which come after the whole name.
 */
function readings(name: string): [string, ...string[]] {
  const parts = name.split(separator);
  const read = (some: string[]) =>
    some
      .join(' ')
      .replace(/\p{Ps}[^\p{Pe}]*\p{Pe}?/gu, ' ')
      .replace(/(?<=\S.*)\s(?![&+])[\p{P}\p{S}].*/u, '')
      // More digits without a space belong to a name, such as "anna1985".
      .replace(/(?<=\S)(?:\s+\p{N}+|(?<!\p{N})\p{N})\s*$/u, '');
  const beginnings = parts.slice(1).map((_, last) => read(parts.slice(0, last + 1)));
  return [read(parts), read(parts.toReversed()), ...beginnings];
}

const word = /[\p{L}\p{M}\p{N}]+/gu;

/** Leaves out the words of the wallet's own badges, as in "Mum ✓ Contact" or "Contact: Mum". */
function withoutBadges(name: string): string {
  const badges = [Localize.t('global.contact'), Localize.t('global.verified')];
  return name.replace(word, (found) => (badges.some((badge) => looksLike(found, badge)) ? '' : found));
}
