/**
 * Finds the names of NFTs.
 */
import { hexToBytes } from '#/ledger/codec/bytes';
import type { Ledger } from '../ledger/ledger';
import type { State } from './call';

/** The name is the end of the token's address: "Blue hour" for "https://art.example/blue-hour". */
export function nameOfToken(id: string, network: string, { ledger }: State): string {
  const address = Buffer.from(hexToBytes(ledger ? addressOf(id, ledger.node.ledger(network)) : '')).toString();
  const words = address.split('/').at(-1)?.replaceAll('-', ' ');
  return words ? words.charAt(0).toUpperCase() + words.slice(1) : `Postcard #${Number.parseInt(id.slice(-4), 16)}`;
}

/** Returns the address in hexadecimal, or "" for a token without one. */
function addressOf(id: string, { entries }: Ledger): string {
  const entry = entries.get(id);
  if (entry?.LedgerEntryType === 'URIToken') return entry.URI;
  const all = [...entries.values()].flatMap((page) => (page.LedgerEntryType === 'NFTokenPage' ? page.NFTokens : []));
  return all.find(({ NFToken }) => NFToken.NFTokenID === id)?.NFToken.URI ?? '';
}
