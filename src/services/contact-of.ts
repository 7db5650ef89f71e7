/**
 * Finds the contact that an address and a tag mean. An exchange has one address for all its customers, so another tag is
 * another person there. Most other accounts need no tag, and belong to one person whatever the tag is.
 */
import { NetworkService } from '#/ledger/network/network-service';
import type { Contact } from '#/storage/models/contact';
import { ContactRepository } from '#/storage/repositories';
import { LRUCache } from './lru-cache';

const known = new LRUCache<string, boolean | undefined>(300);
const keyOf = (address: string) => `${NetworkService.network?.key} ${address}`;

/** Whether payments to an address need a tag on the present network. */
export const tagNeeds = {
  /** `undefined` if nobody has asked yet. */
  get: (address: string): boolean | undefined => known.get(keyOf(address)),
  /** What has once been needed stays so, because the history may say it when the account itself doesn't. */
  set: (address: string, isNeeded?: boolean): void =>
    known.set(keyOf(address), isNeeded || (known.get(keyOf(address)) ?? isNeeded)),
  clear: (): void => known.clear(),
};

/** Only uses what is known already. A contact without a tag isn't meant until it is certain that the address needs none. */
export function contactOf(address: string, tag?: number): Contact | undefined {
  const contacts = [...ContactRepository.query({ address })];
  const untagged = contacts.find(({ destinationTag }) => !destinationTag);
  if (tag === undefined) return untagged;
  const tagged = contacts.find(({ destinationTag }) => destinationTag && Number(destinationTag) === tag);
  return tagged ?? (tagNeeds.get(address) === false ? untagged : undefined);
}
