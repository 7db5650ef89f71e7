/**
 * Recognises every text that people scan, paste or open, and reads its content. Other code never uses the text itself:
 * addresses have a correct checksum here, and tags and amounts are valid numbers.
 */

import { settings } from '#/base/settings';
import { HexEncoding, highestDestinationTag, StringTypeCheck } from '#/base/strings';
import { parseRecord } from '#/base/unknown';
import { LEDGER_ALPHABET, NormalizeDestination } from '#/ledger/model/identifiers';
import { type Destination, findAddresses, type Refusal, readDestination } from './destination';
import { ofToken, readQuery } from './query';
import { SecretType, StringType } from './string-type';
import { readWrittenTag } from './written-tag';

type Kind = typeof StringType;

export type Secret =
  | { secretType: typeof SecretType.FamilySeed; familySeed: string }
  | { secretType: typeof SecretType.Hex; hexPrivateKey: string }
  | { secretType: typeof SecretType.Mnemonic; mnemonic: string };

export interface AlternativeSeedAlphabet {
  name: string;
  alphabet: string;
  params: Record<string, string>;
}

export type Reading =
  | { type: Kind['VornPayloadReference']; uuid: string }
  | { type: Kind['VornPairingToken']; token: string }
  | { type: Kind['VornTranslation']; uuid: string }
  | { type: Kind['XrplTransactionHash']; txhash: string }
  | ({ type: Kind['XrplDestination'] } & Destination)
  | { type: Kind['XrplDestinationTag']; tag: number }
  | { type: Kind['XrplSignedTransaction']; txblob: string }
  | { type: Kind['XrplTransactionTemplate']; template: Record<string, unknown> }
  | ({ type: Kind['XrplSecret'] } & Secret)
  | { type: Kind['PayId']; payId: string }
  | ({ type: Kind['XrplAltFamilySeedAlphabet'] } & AlternativeSeedAlphabet)
  | { type: Kind['VornFeature']; feature: string; variant: string }
  | { type: Kind['VornKiplet']; kiplet: string; params: Record<string, string> }
  | ({ type: Kind['Invalid'] } & Refusal);

const invalid: Reading = { type: StringType.Invalid };
const uuid = '[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}';
const pairingToken = new RegExp(`^${uuid}.${uuid}$`, 'i');

export function readText(input: string): Reading {
  const text = input.trim();
  // The browser's parser would remove line breaks and join what they separate.
  const url = !/\s/.test(text) && URL.canParse(text) ? new URL(text) : undefined;
  // The order matters: if a text fits several kinds, the first one is used.
  const reading =
    readLedgerData(text) ??
    (url && readMakersLink(url)) ??
    readSecret(text) ??
    readPayId(text) ??
    readPaymentText(text, url) ??
    readTag(text) ??
    readAppLink(text) ??
    invalid;
  if (reading.type !== StringType.XrplDestination || reading.network) return reading;
  // Mails may have broken the link, and marked its lines with ">".
  return requestLink.test(text.replace(/[\s>]/g, '')) ? { ...reading, network: usualNetwork } : reading;
}

/** Returns `true` if the host is one of the maker's own web sites. */
export const isValidHost = (host: string): boolean => host === settings.webHost || host === settings.formerWebHost;

/** The network of the app's own payment links that don't name one. */
export const usualNetwork = 'MAINNET';
const requestLink = new RegExp(`//(www\\.)?(${settings.webHost}|${settings.formerWebHost})/detect/request:`, 'i');

/** Reads links to web pages of the app's maker. */
function readMakersLink(url: URL): Reading | undefined {
  const host = url.host.replace(/^www\./, '');
  if (!isValidHost(host) || !url.protocol.startsWith('http')) return undefined;
  const [area = '', ...path] = url.pathname.split('/').filter(Boolean).map(decoded);
  const [name = ''] = path;
  if (StringTypeCheck.isValidUUID(name)) return { type: StringType.VornPayloadReference, uuid: name };
  if (pairingToken.test(name)) return { type: StringType.VornPairingToken, token: name };
  if (area.toLowerCase() === 'tx' && StringTypeCheck.isValidHash(name))
    return { type: StringType.XrplTransactionHash, txhash: name };
  if (area.toLowerCase() === 'detect') return readDetectLink(path, url);
  return url.searchParams.has('to') ? undefined : invalid;
}

/** Reads links of the form "/detect/what:name". Any other text there is read as if it were scanned. */
function readDetectLink(path: string[], { host, search, hash, searchParams: params }: URL): Reading {
  const [text = ''] = path;
  const [, what = '', name = ''] = /^([a-z]+)(?::(.+))?$/i.exec(text) ?? [];
  // The browser's parser has encoded the letters and marks of other languages.
  const query = search.replace(/(?:%[89a-f][\da-f])+/gi, decoded);
  // The tag may follow the address after a slash or "#".
  const whole = `${path.join('/')}${query}${hash}`;
  // If the query has another address, people would see one and pay the other. Such a link is invalid.
  if (what.toLowerCase() === 'request') return readPaymentText(whole.slice('request:'.length)) ?? invalid;
  // The app acts on these without a question, so only their exact form is accepted.
  switch (isValidHost(host) && what.toLowerCase()) {
    case 'kiplet': {
      const kiplet = name.toLowerCase();
      if (!StringTypeCheck.isValidKipletIdentifier(kiplet)) return invalid;
      return { type: StringType.VornKiplet, kiplet, params: paramsAsRecord(params) };
    }
    case 'secret':
      return readSeedAlphabet(params);
    case 'feature': {
      const variant = params.get('type')?.trim();
      return variant ? { type: StringType.VornFeature, feature: name.toLowerCase(), variant } : invalid;
    }
    default:
      return readPaymentText(whole) ?? readText(`${text}${search}`);
  }
}

function readSeedAlphabet(params: URLSearchParams): Reading {
  const name = params.get('name')?.trim();
  const alphabet = params.get('alphabet') ?? '';
  // If a character appeared twice, one seed would be converted to another.
  const isAlphabet =
    alphabet.length === LEDGER_ALPHABET.length && [...LEDGER_ALPHABET].every((letter) => alphabet.includes(letter));
  if (params.get('type')?.toLowerCase() !== 'alt-family-seed' || !name || !isAlphabet) return invalid;
  return {
    type: StringType.XrplAltFamilySeedAlphabet,
    name,
    alphabet,
    params: paramsAsRecord(params, 'name', 'type', 'alphabet'),
  };
}

/** Many hexadecimal digits are a signed transaction, or the JSON of an unsigned one. */
function readLedgerData(text: string): Reading | undefined {
  const digits = text.replace(/[\r\n]+/g, '');
  const hex = /^[0-9a-f]{68,}$/i.test(digits) ? digits : signedTransactionIn(text);
  if (!hex) return undefined;
  const template = parseRecord(HexEncoding.toString(hex));
  if (Object.keys(template).length > 0) return { type: StringType.XrplTransactionTemplate, template };
  return { type: StringType.XrplSignedTransaction, txblob: hex.toUpperCase() };
}

/** Other wallets export signed transactions as JSON. */
function signedTransactionIn(text: string): string | undefined {
  const blob = text.startsWith('{') ? parseRecord(text).signedTransaction : undefined;
  return typeof blob === 'string' && /^[0-9a-f]{68,}$/i.test(blob) ? blob : undefined;
}

/** An address is one word, although it has digits inside. In a copied list, digits may separate the words. */
function countWords(text: string): number {
  const count = (part: string) => part.match(/\p{L}[\p{L}\p{M}]*/gu)?.length ?? 0;
  return findAddresses(text).reduce((words, address) => words - count(address) + 1, count(text));
}

/**
 * Leaves out a caption, such as "Seed phrase:", because mnemonics may have the same words. It is shorter than what follows
 * it, unlike the first half of a list with a caption for each half.
 */
export function withoutCaption(text: string): string {
  const [, caption = '', noted = ''] = /^(.*[:：])?(.*)$/s.exec(text) ?? [];
  return countWords(noted) > countWords(caption) ? noted : text;
}

function readSecret(text: string): Reading | undefined {
  const seed = new RegExp(`^(?:.*:\\s*)?(s[${LEDGER_ALPHABET}]{20,})$`, 's').exec(text)?.[1];
  if (seed) return { type: StringType.XrplSecret, secretType: SecretType.FamilySeed, familySeed: seed };
  if (/^(ED|00)[0-9a-f]{64}$/i.test(text)) {
    return { type: StringType.XrplSecret, secretType: SecretType.Hex, hexPrivateKey: text.toUpperCase() };
  }
  // In a note, the words may have a caption, numbers and commas.
  const noted = withoutCaption(text).trim().split(/\s+/);
  const words = noted.filter((word) => !/^\d+[.)]$/.test(word)).map((word) => word.replace(/[.,;]$/, ''));
  if (words.length < 12 || words.length > 25 || !words.every((word) => /^[a-z]{3,}$/i.test(word))) return undefined;
  return {
    type: StringType.XrplSecret,
    secretType: SecretType.Mnemonic,
    mnemonic: words.join(' ').toLowerCase(),
  };
}

function readPayId(text: string): Reading | undefined {
  const payId = decoded(text).toLowerCase();
  return StringTypeCheck.isValidPayId(payId) ? { type: StringType.PayId, payId } : undefined;
}

/** Reads an address with everything that people, shops and other wallets write around it. */
function readPaymentText(text: string, url?: URL): Reading | undefined {
  const isWebPage = url?.protocol.startsWith('http') ?? false;
  const { front, params } = readQuery(text);
  const others = [...params].flatMap(([name, value]) => (ofToken.test(`${name}=`) ? [] : value));
  // A recipient that is named as such comes first.
  const place = [params.getAll('to'), [front], others]
    .map((texts) => texts.filter((one) => findAddresses(one).length > 0).join('\n'))
    .find(Boolean);
  if (!place) return undefined;
  // A web page's path may contain addresses of other people, so only its own address and parameters count. In all other
  // texts, two different accounts are a contradiction.
  if (isWebPage && place === front) return destinationReading(findAddresses(front)[0], params);
  const found = findAddresses(isWebPage ? place : `${place}\n${front}`);
  if (new Set(found.map((one) => NormalizeDestination({ to: one }).to)).size > 1) return invalid;
  // If the text has an address in both forms, the longer one may contain the tag.
  const around = place === front ? front : `${front}\n${place}`;
  return destinationReading(found.find((one) => one.startsWith('X')) ?? found[0], params, isWebPage ? place : around);
}

function destinationReading(address: string | undefined, params: URLSearchParams, text = ''): Reading | undefined {
  if (!address) return undefined;
  const found = readDestination(address, params, text);
  return 'to' in found ? { type: StringType.XrplDestination, ...found } : { type: StringType.Invalid, ...found };
}

function readTag(text: string): Reading | undefined {
  const { tags, doubtfulTag } = readWrittenTag(text, '');
  const [named = doubtfulTag, ...others] = tags;
  const digits = /^(?:.+:[ \t]*)?(\d+)$/.exec(text)?.[1] ?? (others.length > 0 ? undefined : named);
  const tag = Number(digits);
  return digits && tag <= highestDestinationTag ? { type: StringType.XrplDestinationTag, tag } : undefined;
}

/** Reads links that only this app opens. */
function readAppLink(text: string): Reading | undefined {
  const [, translation, request] =
    new RegExp(`^(?:vorn://translation/(${uuid})|(?:vorn|kelvo)://(${uuid}))$`, 'i').exec(text) ?? [];
  if (translation) return { type: StringType.VornTranslation, uuid: translation };
  return request ? { type: StringType.VornPayloadReference, uuid: request } : undefined;
}

function decoded(text: string): string {
  try {
    return decodeURIComponent(text);
  } catch {
    return text;
  }
}

/** Uses the last value of each name. The name "__proto__" could change the prototype of a copy, so it is left out. */
function paramsAsRecord(params: URLSearchParams, ...without: string[]): Record<string, string> {
  return Object.fromEntries([...params].filter(([name]) => name !== '__proto__' && !without.includes(name)));
}
