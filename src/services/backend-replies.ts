/**
 * Readers for the backend's answers, one for each kind of answer. The names of the members are those of the backend.
 */
import { isAllowedPicture } from '#/base/endpoints';
import type { TranslationCatalog } from '#/base/localize/catalogue';
import { recordOf, textOf } from '#/base/unknown';
import { isValidClassicAddress } from '#/ledger/codec/address';
import type { NetworkRails } from '#/storage/repositories/network-repository';
import type { BackendReply } from './api-reply';
import {
  date,
  entry,
  flag,
  list,
  listIfAny,
  map,
  name,
  number,
  picture,
  type Reader,
  record,
  text,
  type ValueOf,
  words,
} from './read-reply';

/** Throws if an id is missing, and the app keeps its old profile. It needs both ids to prove who owns an account. */
export function readProfile({ auth, env }: BackendReply) {
  const { user, device } = profile(auth);
  if (!user.uuidv4 || !device.uuidv4 || !env) throw new Error('The answer to the ping is incomplete.');
  const swapNetworks = text(recordOf(env).swapNetworks);
  return { uuid: user.uuidv4, deviceUUID: device.uuidv4, swapNetworks, username: user.name, slug: user.slug };
}

const profile = record({
  user: record({ uuidv4: text, name, slug: name }),
  device: record({ uuidv4: text }),
});

/** The backend's ids are texts or numbers. */
const id: Reader<string | number | undefined> = (value) =>
  Number.isSafeInteger(value) ? Number(value) : text(value) || undefined;

const curatedToken = entry('currency', {
  id,
  issuer: text,
  /** The currency code as the ledger writes it. */
  currency: text,
  name,
  avatar: picture,
  /** 1 if the token is on the short list. */
  shortlist: number,
  kiplet_identifier: text,
});

/**
 * Reads a list of tokens, or a record with the tokens by currency code. In a record, the tokens may leave out the code.
 */
const curatedTokens = (value: unknown) =>
  list(curatedToken)(
    Array.isArray(value)
      ? value
      : Object.entries(recordOf(value)).map(([code, token]) => {
          const members = recordOf(token);
          return { ...members, currency: textOf(members.currency) || code };
        }),
  );

const curatedParty = record({ id, name, avatar: picture, currencies: curatedTokens });

export const readCuratedTokens = record({
  /** A list or a record of parties. `undefined` if the answer has neither, because it then says nothing about them. */
  details: (value) =>
    typeof value === 'object' && value !== null ? list(curatedParty)(Object.values(value)) : undefined,
});

/** The permissions that the user has given to other apps. */
export const readThirdPartyApps = list(
  entry('app', {
    app: entry('id', { id, name, icon: picture, description: words }),
    /** `validity` is in days. */
    grant: record({ issued: date, expires: date, validity: number }),
    urls: record({ homepage: text, support: text, privacy: text, terms: text }),
    /** The id of the Kiplet in which people can report the app. */
    report: text,
  }),
);

export const readAddedAccount = record({ switch_to_network: text });

export const readPrivateAccount = record({ push: flag });

/** The names of the record are addresses. */
export const readNativeInfo = map(record({ hasPush: flag }));

/**
 * The name service that knows the account. Other sources, such as "contacts", stand for names that the user has given,
 * so the backend can't claim them.
 */
const source: Reader<string | undefined> = (value) => {
  const found = text(value);
  return found && /^(internal:)?(bithomp|fioprotocol|payid|xrplns|xrpscan)(\.com)?$/.test(found) ? found : undefined;
};

export const readAddressInfo = record({ name, source, kycApproved: flag, blocked: flag });

const match = entry('account', { account: text, tag: number, alias: name, source, kycApproved: flag });

/**
 * Returns `undefined` if the tag can't be read. Money that is sent without its tag is lost, so such an account isn't
 * offered.
 */
function readMatch(value: unknown): ReturnType<typeof match> {
  const found = match(value);
  if (!found || !isValidClassicAddress(found.account)) return undefined;
  const isWithout = !recordOf(value).tag;
  return isWithout || (Number.isInteger(found.tag) && Number(found.tag) >= 0 && Number(found.tag) < 2 ** 32)
    ? found
    : undefined;
}

const matches = list(readMatch);

export const readLookup = record({ matches });

/** A payment pointer belongs to the first match. If that can't be read, no other match takes its place. */
export const readOwner = record({
  matches: (value) => (Array.isArray(value) && readMatch(value[0]) ? matches(value) : []),
});

export const readAdvisory = record({ danger: text, force_dtag: flag });

const listing = entry('identifier', {
  identifier: text,
  title: name,
  icon: picture,
  description: words,
  category: name,
  development: flag,
});

export const readStore = record({
  message: entry('id', { id, title: name, content: words, app: listing }),
  categories: record({ featured: list(listing), popular: list(listing), recent: list(listing), all: list(listing) }),
});

export const readShortList = record({ apps: list(listing), featured: list(listing) });

export const readLaunch = record({
  /** A token that opens the Kiplet once. */
  ott: text,
  kipletTitle: name,
  kipletSupportUrl: text,
  icon: picture,
  appid: text,
  permissions: record({ commands: list(text), special: list(text) }),
});

export const readKipletInfo = record({
  description: words,
  websiteUrl: text,
  supportUrl: text,
  donation: flag,
  /** `undefined` if people may enter any amount. */
  donateAmountsInNativeAsset: listIfAny(number),
  /** The keys of the networks on which the Kiplet runs. `undefined` if the backend doesn't say. */
  networks: listIfAny(text),
});

/** Reads a list of currencies, or a record with the currencies by code. Both may contain further lists. */
const fiatCurrencies: Reader<{ code: string; name?: string }[]> = (value) =>
  list(entry('code', { code: text, name }))(Object.values(Object(value)).flat());

export const readCurrencies = record({ currencies: record({ popular: fiatCurrencies, all: fiatCurrencies }) });

/** An amount in drops. Only whole numbers are valid. */
const drops: Reader<string | undefined> = (value) => (/^\d+$/.test(String(value)) ? String(value) : undefined);

export const readServiceFee = record({
  availableFees: list(entry('value', { type: text, value: drops, note: words })),
  suggested: text,
  feePercentage: number,
});

/** The texts of a language, in groups. */
const catalogue: Reader<TranslationCatalog> = (value) =>
  Object.fromEntries(
    Object.entries(map(map(text))(value)).map(([group, texts]) => [
      group,
      Object.fromEntries(Object.entries(texts).filter(([, phrase]) => phrase !== undefined)),
    ]),
  );

export const readTranslation = record({ meta: record({ valid: flag, language: text }), translation: catalogue });

/** The names in `tokenData` are the ids of the tokens. */
export const readTokens = record({ tokenData: map(record({ issuer: text, name, image: picture })) });

export const readOfferedTokens = list(record({ OfferID: text, URITokenID: text, ledger_close_time: number }));

const rates = record({ __meta: record({ currency: record({ symbol: name }) }) });

export const readCurrencySymbol = (value: unknown) => rates(value).__meta.currency.symbol;

const boundaries = record({
  rates: text,
  timeoutSeconds: number,
  maxSpreadPercentage: number,
  maxSlippagePercentage: number,
  maxSlippagePercentageReverse: number,
  maxBookLines: number,
});

/** The limits for a fair swap. `undefined` if they are missing or make no sense. The app then uses its own limits. */
export const readLiquidityBoundaries = record({
  options: (value) => {
    const { rates: direction, timeoutSeconds, maxBookLines, ...percentages } = boundaries(value);
    const isSound = Object.values(percentages).every((limit = 0) => limit >= 0 && limit <= 100);
    return value && isSound ? { rates: direction, timeoutSeconds, maxBookLines, ...percentages } : undefined;
  },
});

/** A network works without a colour and without icons. */
const color: Reader<string> = (value) => text(value) ?? '';
/** Most icons are data URLs of any length. The others come from the same hosts as all pictures. */
const icon: Reader<string> = (value) => {
  const address = textOf(value) ?? '';
  return address.startsWith('data:image/') || isAllowedPicture(address) ? address : '';
};

const rail = record({
  name,
  color,
  chain_id: number,
  is_livenet: flag,
  native_asset: text,
  icons: record({ icon_asset: icon, icon_square: icon }),
  endpoints: list(entry('url', { url: text })),
});

/** Throws if the list or one of its networks is incomplete, because the app deletes what the list doesn't have. */
export function readRails(value: unknown): NetworkRails {
  const rails = map(rail)(value);
  const isComplete = ({ endpoints, ...rest }: ValueOf<typeof rail>) =>
    endpoints.length > 0 && Object.values(rest).every((member) => member !== undefined);
  const all = Object.values(rails);
  if (all.length === 0 || !all.every(isComplete)) throw new Error('The list of networks is incomplete.');
  return rails as NetworkRails;
}

export type CuratedParty = ValueOf<typeof curatedParty>;
export type CuratedToken = CuratedParty['currencies'][number];
export type ThirdPartyApp = ValueOf<typeof readThirdPartyApps>[number];
export type OfferedToken = ValueOf<typeof readOfferedTokens>[number];
export type AddressInfo = ValueOf<typeof readAddressInfo>;
export type KipletListing = NonNullable<ValueOf<typeof listing>>;
export type KipletStore = ValueOf<typeof readStore>;
export type KipletLaunch = ValueOf<typeof readLaunch>;
export type KipletInfo = ValueOf<typeof readKipletInfo>;
export type ServiceFeeLevel = ValueOf<typeof readServiceFee>['availableFees'][number];
