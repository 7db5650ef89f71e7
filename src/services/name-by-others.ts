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
export function nameByOthers(given: string | undefined, { address, tag, isVerified }: Owner): string | undefined {
  const name = isVerified ? given : given?.replace(checkMarks, '').trim();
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
  return known.some((other) => showsAddress(name, other.address) || imitates(other.name)) ? undefined : name;
}

/** Matches the end of a payment pointer such as "bob$kelvo.me". Its owner is a customer of the maker. */
const makersDomain = new RegExp(`(?<=.)\\$${AppConfig.appName}\\.me$`, 'i');

/** Returns a function that tells whether people could take the name for a known one, or for that with a remark. */
export function imitationBy(name: string, isTooLike = looksLike): (known: string) => boolean {
  const own = readings(withoutBadges(name));
  return (known) => {
    const others = readings(known);
    const isRead = (reading: string, among: string[]) => among.some((other) => isTooLike(reading, other));
    return (
      isTooLike(name, known) ||
      own.whole.some((reading) => isRead(reading, [...others.whole, others.beginning])) ||
      isRead(own.beginning, others.whole)
    );
  };
}

/** Matches a comma or colon in any script, and an opening quotation mark. */
const separator = /(?![.!?])[|\p{Terminal_Punctuation}]|\s["'„‚\p{Pi}\p{Pf}]/u;

/**
 * After a comma, there may be a first name or a remark, as in "Smith, Carol" or "Mum, new phone". So the beginning counts
 * as a name, too, but two people may share it.
 */
function readings(name: string): { whole: string[]; beginning: string } {
  const [first = '', next = ''] = name.split(separator).filter((part) => part.trim());
  return { whole: [`${first} ${next}`, `${next} ${first}`].map(withoutRemark), beginning: withoutRemark(first) };
}

/** Leaves out what follows the name, as in "Mum (new phone)", "Mum - new", "Mum 2" or "Mum2". */
const withoutRemark = (name: string): string =>
  name
    .replace(/\p{Ps}[^\p{Pe}]*\p{Pe}?/gu, ' ')
    .replace(/(?<=\S.*)\s(?![&+])[\p{P}\p{S}].*/u, '')
    // More digits without a space belong to a name, such as "anna1985".
    .replace(/(?<=\S)(?:\s+\p{N}+|(?<!\p{N})\p{N})\s*$/u, '');

const word = /[\p{L}\p{M}\p{N}]+/gu;

/** Leaves out the words of the wallet's own badges, as in "Mum (Contact)" or "Contact: Mum". */
function withoutBadges(name: string): string {
  const badges = [Localize.t('global.contact'), Localize.t('global.verified')];
  return name.replace(word, (found) => (badges.some((badge) => looksLike(found, badge)) ? '' : found));
}
