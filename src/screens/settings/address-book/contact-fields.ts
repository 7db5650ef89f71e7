/**
 * What the form of a contact holds, and what typed and scanned texts make of it.
 */
import { Localize } from '#/base/localize';
import { highestDestinationTag } from '#/base/strings';
import { inLatinDigits } from '#/base/written-number';
import { isValidClassicAddress } from '#/ledger/codec/address';
import type { Destination } from '#/services/links/destination';
import { readText } from '#/services/links/read-text';
import { StringType } from '#/services/links/string-type';
import { ResolverService } from '#/services/resolver-service';
import { ContactRepository } from '#/storage/repositories';

export interface ContactFields {
  name: string;
  address: string;
  /** "" for none. What was typed and is no tag can't be saved. */
  tag: string;
  /** The addresses that have brought the name and the tag. What people typed, or have stored, belongs to none. */
  nameOf?: string;
  tagOf?: string;
  /** What the address was read from. */
  xAddress?: string;
  /** What the text has beside the address, and may be its tag. */
  doubtfulTag?: string;
}

export type Scanned = Destination | { payId: string };

const fieldsOf = ({ to, tag, xAddress, doubtfulTag }: Destination) => ({
  address: to,
  tag: String(tag ?? ''),
  xAddress,
  doubtfulTag,
});

/** A text that says more than an address, such as one with a tag, fills both fields. */
export function readAddress(text: string): Partial<ContactFields> {
  const reading = readText(text);
  if (reading.type === StringType.XrplDestination && reading.to !== text.trim()) return fieldsOf(reading);
  return { address: text.replace(/[^a-z\d]/gi, ''), xAddress: undefined };
}

/** The fields once another text was read for the address: with the former one goes what it has brought. */
export function replaceAddress(held: ContactFields, read: Partial<ContactFields>): ContactFields {
  const { address = '' } = read;
  // Until there is a whole address, somebody may still be typing the same one.
  const isGone = (owner?: string) => owner !== undefined && owner !== address && isValidClassicAddress(address);
  const name = isGone(held.nameOf) ? { name: '', nameOf: undefined } : {};
  const tag = isGone(held.tagOf) ? { tag: '', tagOf: undefined } : { tag: held.tag };
  return { ...held, ...read, ...name, ...(read.tag ? { tagOf: address } : tag), doubtfulTag: undefined };
}

/** The fields once somebody has found out whose address it is. That may be late: what people typed meanwhile stays. */
export const addName = (held: ContactFields, address: string, name = ''): ContactFields =>
  held.name || held.address !== address ? held : { ...held, name, nameOf: address };

/** A sign that is no digit stays, or the digits behind it would make another tag. */
export const readTag = (text: string): string =>
  inLatinDigits(text)
    .trim()
    .replace(/^0+(?=\d)/, '');

const isTag = (text: string): boolean => /^\d+$/.test(text) && Number(text) <= highestDestinationTag;

/** Nothing when nobody knows who is meant. */
export async function readScanned(scanned: Scanned): Promise<Partial<ContactFields> | undefined> {
  if (!('payId' in scanned)) return fieldsOf(scanned);
  const found = await ResolverService.getPayIdInfo(scanned.payId);
  return found && fieldsOf({ to: found.account, tag: found.tag });
}

/** Why it can't be saved. A contact that exists already has an id. */
export function refusalOf({ name, address, tag }: ContactFields, id?: string): string | undefined {
  if (!name.trim()) return Localize.t('settings.enterName');
  if (!address && !id) return 'Address is required!';
  if (!isValidClassicAddress(address)) return Localize.t('global.invalidAddress');
  if (tag && !isTag(tag)) return Localize.t('send.invalidDestinationTag');
  const known = ContactRepository.query({ address, destinationTag: tag });
  return known.some((contact) => contact.id !== id) ? Localize.t('settings.contactAlreadyExist') : undefined;
}
