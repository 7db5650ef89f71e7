/**
 * The fields of the contact form, and how typed and scanned texts change them.
 */
import { Localize } from '#/base/localize';
import { highestDestinationTag } from '#/base/strings';
import { needed } from '#/base/within';
import { isValidClassicAddress } from '#/ledger/codec/address';
import type { Destination } from '#/services/links/destination';
import { readText } from '#/services/links/read-text';
import { StringType } from '#/services/links/string-type';
import { ResolverService } from '#/services/resolver-service';
import { ContactRepository } from '#/storage/repositories';

export interface ContactFields {
  name: string;
  address: string;
  /** "" if there is no tag. People may type anything here, but only a valid tag can be saved. */
  tag: string;
  /**
   * The addresses from which the name and the tag come. `undefined` for a name or tag that people have typed or stored.
   */
  nameOf?: string;
  tagOf?: string;
  /** The X-address from which the address was read. */
  xAddress?: string;
  /** A text that was found next to the address, and could be its tag. */
  doubtfulTag?: string;
}

export type Scanned = Destination | { payId: string };

const fieldsOf = ({ to, tag, xAddress, doubtfulTag }: Destination) => ({
  address: to,
  tag: String(tag ?? ''),
  xAddress,
  doubtfulTag,
});

/** If the text contains more than an address, such as a tag, several fields are returned. */
export function readAddress(text: string): Partial<ContactFields> {
  const reading = readText(text);
  if (reading.type === StringType.XrplDestination && reading.to !== text.trim()) return fieldsOf(reading);
  return { address: text.replace(/[^a-z\d]/gi, ''), xAddress: undefined };
}

/** Returns the fields after the address has changed. A name or tag that came with the former address is removed. */
export function replaceAddress(held: ContactFields, read: Partial<ContactFields>): ContactFields {
  const { address = '' } = read;
  // While the new address isn't complete, people may still be typing the same one again.
  const isGone = (owner?: string) => owner !== undefined && owner !== address && isValidClassicAddress(address);
  const name = isGone(held.nameOf) ? { name: '', nameOf: undefined } : {};
  const tag = isGone(held.tagOf) ? { tag: '', tagOf: undefined } : { tag: held.tag };
  return { ...held, ...read, ...name, ...(read.tag ? { tagOf: address } : tag), doubtfulTag: undefined };
}

/**
 * Returns the fields after a name was found for `address`. This may take a while, so a name that people have typed
 * meanwhile stays.
 */
export const addName = (held: ContactFields, address: string, name = ''): ContactFields =>
  held.name || held.address !== address ? held : { ...held, name, nameOf: address };

const isTag = (text: string): boolean => /^\d+$/.test(text) && Number(text) <= highestDestinationTag;

/** Resolves to `undefined` if nobody knows the account, or if the backend doesn't answer. */
export async function readScanned(scanned: Scanned): Promise<Partial<ContactFields> | undefined> {
  if (!('payId' in scanned)) return fieldsOf(scanned);
  const answer = ResolverService.getPayIdInfo(scanned.payId);
  const found = await needed(answer).catch(() => undefined);
  return found && fieldsOf({ to: found.account, tag: found.tag });
}

/** Returns the reason why the contact can't be saved, if there is one. `id` is the id of a stored contact. */
export function refusalOf({ name, address, tag }: ContactFields, id?: string): string | undefined {
  if (!name.trim()) return Localize.t('settings.enterName');
  if (!address && !id) return 'Address is required!';
  if (!isValidClassicAddress(address)) return Localize.t('global.invalidAddress');
  if (tag && !isTag(tag)) return Localize.t('send.invalidDestinationTag');
  const known = ContactRepository.query({ address, destinationTag: tag });
  return known.some((contact) => contact.id !== id) ? Localize.t('settings.contactAlreadyExist') : undefined;
}
