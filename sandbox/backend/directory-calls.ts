/**
 * Calls about accounts and tokens: their names, pictures and warnings.
 */
import { encodeAccountID } from '#/ledger/codec/address';
import { hexToBytes } from '#/ledger/codec/bytes';
import { accounts, type KnownAccount, silver } from '../fixtures/accounts';
import type { Call, State } from './call';
import { postcardOf, tileOf } from './pages/pictures';
import { nameOfToken } from './token-names';

/**
 * The order of the entries matters: the position of an account here decides its id in the list of
 * issuers, and the ids of its tokens are derived from that.
 */
const known: [handle: string, account: KnownAccount][] = Object.entries(accounts);

/**
 * Yields `undefined` for an address that isn't in the fixtures. Callers then fall back to their
 * own defaults, so a stranger's address is no error.
 */
const find = (address = '') => known.find(([, account]) => account.address === address)?.[1];

/** The letters on the pictures of tokens. */
const symbols: Record<string, string> = { USD: '$', EUR: '€', GBP: '£', GLD: 'G', [silver]: 'S' };

/** Describes an issuer and its tokens in the format of the wallet. */
function partyOf({ address, name, tokens = {} }: KnownAccount, id: number, state: State) {
  // Token ids are derived from the id of the party: the second token of party 3 gets 3 * 100 + 1 =
  // 301. They stay distinct as long as no party has more than 100 tokens.
  const currencies = Object.entries(tokens).map(([currency, title], index) => [
    currency,
    {
      id: id * 100 + index,
      issuer: address,
      currency,
      name: title,
      avatar: tileOf(symbols[currency] ?? title, state),
      shortlist: 1,
      kiplet_identifier: 'demo.bank',
    },
  ]);
  return { id, name, avatar: `${state.url}/avatar/${address}_180_50.png`, currencies: Object.fromEntries(currencies) };
}

/** The id of an NFT contains its issuer. */
function describeToken(id: string, network: string, state: State) {
  if (!/^[0-9A-F]{64}$/.test(id)) return {};
  // Characters 8 to 47 are 40 hex digits, so 20 bytes: the account ID of the issuer. The 8 digits
  // before them hold the flags and the transfer fee.
  const issuer = encodeAccountID(hexToBytes(id.slice(8, 48)));
  const name = nameOfToken(id, network, state);
  // An issuer outside the fixtures is reported as an empty string, but the name and the picture
  // are still sent.
  return { issuer: find(issuer) ? issuer : '', name, image: postcardOf(id, name, state) };
}

export const directoryCalls: Call[] = [
  {
    method: 'GET',
    path: '/curated-ious',
    answer({ state, query }) {
      const issuer = query.get('issuer');
      const parties = known.filter(([, { address, tokens }]) => tokens && (!issuer || issuer === address));
      const details = parties.map(([handle, account]) => {
        // Looks the handle up in `known`, not in the filtered `parties`, so an issuer has the same
        // id whether the wallet asks for it alone or for all.
        const party = partyOf(account, 1 + known.findIndex(([name]) => name === handle), state);
        // The wallet prefers the picture of an issuer to those of its tokens. Here each token has its own.
        return [handle, issuer ? { ...party, avatar: '' } : party];
      });
      return { details: Object.fromEntries(details) };
    },
  },
  {
    method: 'GET',
    path: '/account-info/{address}',
    answer({ path }) {
      const { name = '', kycApproved = false, blocked = false } = find(path.address) ?? {};
      return { name, source: name && 'internal:xrplns.com', kycApproved, blocked };
    },
  },
  {
    method: 'GET',
    path: '/handle-lookup/{text}',
    answer({ path }) {
      // `Bob$Example.com` becomes `bob` and `example.com`, and then the handle must match exactly.
      // Without a `$`, `domain` is `undefined` and the text may occur anywhere in the name.
      const [wanted = '', domain] = (path.text ?? '').toLowerCase().split('$');
      const found = known.filter(([handle, { name = '' }]) =>
        domain ? handle === wanted : name.toLowerCase().includes(wanted),
      );
      return {
        matches: found.map(([handle, { address, name, kycApproved = false }]) => ({
          account: address,
          tag: null,
          alias: domain ? `${handle}$${domain}` : name,
          source: domain ? 'payid' : 'xrplns',
          kycApproved,
        })),
      };
    },
  },
  {
    method: 'GET',
    path: '/account-advisory/{address}',
    answer({ path }) {
      const { danger = 'UNKNOWN', wantsTag = false } = find(path.address) ?? {};
      return { danger, force_dtag: wantsTag };
    },
  },
  {
    method: 'POST',
    path: '/nft-details',
    // `Object()` turns a missing list into an object without values, which gives an empty
    // `tokenData`. An id that is sent twice appears once in the answer.
    answer: ({ state, headers, body }) => ({
      tokenData: Object.fromEntries(
        Object.values(Object(body.tokens)).map((id) => [
          id,
          describeToken(String(id), String(headers['x-kelvo-net']), state),
        ]),
      ),
    }),
  },
  {
    method: 'GET',
    path: '/nft-offered/{account}',
    answer({ state, headers, path }) {
      const ledger = state.ledger?.node.ledger(String(headers['x-kelvo-net']));
      if (!ledger) return [];
      const ledger_close_time = ledger.last.closeTime;
      // Entries of other types or for other accounts become empty lists, which `flatMap` drops. A
      // `URIToken` carries its own offer, so its index serves as both ids.
      return [...ledger.entries].flatMap(([index, entry]) => {
        const isToken = entry.LedgerEntryType === 'URIToken';
        if (!isToken && entry.LedgerEntryType !== 'NFTokenOffer') return [];
        if (entry.Destination !== path.account) return [];
        return [{ OfferID: index, ...(isToken && { URITokenID: index }), ledger_close_time }];
      });
    },
  },
];
