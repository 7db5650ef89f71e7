/*
 * Feeds written texts to `readText` and `holdsSecret` and compares the results, mostly in tables
 * of a text and its expected reading. A reading is either certain, or carries a `doubtfulTag` that
 * people are asked about, or is `Invalid`, sometimes with the reason. The constants and
 * `destination` supply the addresses and the expected objects. `readingsOf` and `tagsIn` turn one
 * row into several links or line forms, so a rule has to hold in each of them. One test reads the
 * catalogues in `locale`, so it needs the root of the project as its working directory.
 */
import { readdirSync, readFileSync } from 'node:fs';
import { describe, expect, test } from 'vitest';
import { HexEncoding } from '#/base/strings';
import { classicAddressToXAddress } from '#/ledger/codec/address';
import { holdsSecret } from './holds-secret';
import { readText } from './read-text';

/**
 * The payee in `destination`, while `bob` mostly serves as the issuer or as a second address that
 * makes a text ambiguous. Both need a valid checksum. One row changes the last character of `ann`
 * from "h" to "i", which fits the alphabet and the length, and expects no recipient.
 */
const ann = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';
const bob = 'rPT1Sjq2YGrBMTttX4GZHjKu9dyfzbpAYe';
const ether = '0x52908400098527886E0F7030069857D2E4169EE7';
/**
 * Its memo must not become the tag of `ann`. The number 888 is a suggestion if this address comes
 * after `ann`, gives an empty suggestion if it comes before, and is ignored if `ann` has a "Tag:
 * 777" of its own.
 */
const stellar = 'GAHJJJKMOKYE4RVPZEWZTKH5FVI4PA3VL7GK2LFNUBSGBV6OJP7TQSLX';
const host = 'https://kelvo.example';
const uuid = '7d1d1ea1-54b9-4d1c-9c1b-0d7f7a1e2b3c';
const seed = 'sn259rEFXrQrWyx3Q7XneWcwV6dfL';
const hash = 'AB'.repeat(32);
const blob = `1200002280000000${'AB'.repeat(40)}`;
const words = 'abandon ability able about above absent absorb abstract absurd abuse access accident';
/**
 * With two zeros in front, the 64 hex digits of `hash` become 66 and count as a private key.
 * Without them, the same digits are refused as a text, and `holdsSecret` must not report them.
 */
const key = `00${hash}`;
/**
 * `toEqual` ignores fields that are undefined, but fails on other fields that the expected object
 * lacks. So `destination()` also asserts that there is no tag, no amount and no doubt about a tag.
 */
const destination = (more: object = {}) => ({ type: 'XrplDestination', to: ann, ...more });
/**
 * With `toEqual`, this means a refusal without a reason. Rows that allow for `amount` or a network
 * beside it use `toMatchObject` instead.
 */
const invalid = { type: 'Invalid' };
/**
 * False gives an address without a tag, which is not the same as tag 0: `xAddress(0)` reads as tag
 * 0, and `xAddress(false)` takes the 5 from "?dt=5". A tag inside the address that differs from
 * the one in the query makes the text invalid.
 */
const xAddress = (tag: number | false) => classicAddressToXAddress(ann, tag, false);

describe('recognises a text as', () => {
  test.each<[string, object]>([
    [`${host}/sign/${uuid}`, { type: 'VornPayloadReference', uuid }],
    [`https://www.vorn.example/x/${uuid}`, { type: 'VornPayloadReference', uuid }],
    [`kelvo://${uuid}`, { type: 'VornPayloadReference', uuid }],
    [`vorn://translation/${uuid}`, { type: 'VornTranslation', uuid }],
    [`${host}/x/${uuid}-${uuid}`, { type: 'VornPairingToken', token: `${uuid}-${uuid}` }],
    [`${host}/TX/${hash}`, { type: 'XrplTransactionHash', txhash: hash }],
    [`${host}/detect/kiplet:Demo.Shop?x=1`, { type: 'VornKiplet', kiplet: 'demo.shop', params: { x: '1' } }],
    [
      `${host}/detect/kiplet:demo.shop/menu?payee=${ann}`,
      { type: 'VornKiplet', kiplet: 'demo.shop', params: { payee: ann } },
    ],
    [
      `${host}/detect/feature:secret?type=offline-secret-numbers`,
      { type: 'VornFeature', feature: 'secret', variant: 'offline-secret-numbers' },
    ],
    [`${host}/detect/${blob}`, { type: 'XrplSignedTransaction', txblob: blob }],
    [`${host}/detect/ann$pay.example`, { type: 'PayId', payId: 'ann$pay.example' }],
    [`${host}/detect/${ann}?amount=5&dt=7`, destination({ amount: '5', tag: 7 })],
    [`${host}/detect/elsewhere:x`, invalid],
    [`${host}/${uuid}`, invalid],
    [`${host}:8443/sign/${uuid}`, invalid],
    [`kelvo://translation/${uuid}`, invalid],
    ['https://www.kelvo.example/detect/kiplet:demo.shop', invalid],
    [`${host}/tangem/${ann}`, invalid],
    [blob, { type: 'XrplSignedTransaction', txblob: blob }],
    [`${blob.slice(0, 60)}\n${blob.slice(60)}\n`, { type: 'XrplSignedTransaction', txblob: blob }],
    [JSON.stringify({ signedTransaction: blob }), { type: 'XrplSignedTransaction', txblob: blob }],
    [
      HexEncoding.toHex('{"TransactionType":"TrustSet","Flags":131072}'),
      { type: 'XrplTransactionTemplate', template: { TransactionType: 'TrustSet', Flags: 131072 } },
    ],
    ['Ann$Pay.example', { type: 'PayId', payId: 'ann$pay.example' }],
    ['US$100', invalid],
    ['US$100.00', invalid],
    ['007', { type: 'XrplDestinationTag', tag: 7 }],
    ['Tag: 4294967295', { type: 'XrplDestinationTag', tag: 4294967295 }],
    ['Tag 777', { type: 'XrplDestinationTag', tag: 777 }],
    ['Tag 3 friends', { type: 'XrplDestinationTag', tag: 3 }],
    ['XRP tag: 48213\nXLM memo: 1045678901', invalid],
    ['4294967296', invalid],
    [hash, invalid],
    [seed, { type: 'XrplSecret', secretType: 'FamilySeed', familySeed: seed }],
    [`  seed: ${seed}`, { type: 'XrplSecret', secretType: 'FamilySeed', familySeed: seed }],
    [key, { type: 'XrplSecret', secretType: 'Hex', hexPrivateKey: key }],
    [words.toUpperCase(), { type: 'XrplSecret', secretType: 'Mnemonic', mnemonic: words }],
    [`My words: ${words}.`, { type: 'XrplSecret', secretType: 'Mnemonic', mnemonic: words }],
    [`1. ${words.split(' ').join('\n2. ')}`, { type: 'XrplSecret', secretType: 'Mnemonic', mnemonic: words }],
    [
      `My XRP account: ${ann}\nThe words of my wallet: ${words}`,
      { type: 'XrplSecret', secretType: 'Mnemonic', mnemonic: words },
    ],
    // Half of the words could open another account.
    [`1-12: ${words} 13-24: ${words}`, invalid],
    ['', invalid],
    ['constructor', invalid],
  ])('%s', (text, reading) => expect(readText(text)).toEqual(reading));

  test('accepts a seed alphabet only if it has 58 different characters', () => {
    const letters = 'rpshnaf39wBUDNEGHJKLM4PQRST7VWXYZ2bcdeCg65jkm8oFqi1tuvAxyz';
    const link = (alphabet: string) =>
      `${host}/detect/secret?type=alt-family-seed&name=N&kiplet=id&alphabet=${alphabet}`;
    // `type`, `name` and `alphabet` are taken out of the query, and `params` keeps what is left,
    // here `kiplet`.
    const reading = { type: 'XrplAltFamilySeedAlphabet', name: 'N', alphabet: letters, params: { kiplet: 'id' } };
    expect(readText(link(letters))).toEqual(reading);
    // Replaces the first "p" by a second "r". The length is still 58, but there are only 57
    // different characters, so a check of the length alone would let this pass.
    expect(readText(link(letters.replace('p', 'r')))).toEqual(invalid);
  });
});

describe('the recipient, the tag and the amount', () => {
  // Amounts come back as plain decimal strings: "1,5" becomes "1.5", and "1e-3" becomes "0.001". A
  // zero amount is dropped, whereas "dt=0" is a real tag and "dt=" is none. A request link gets
  // MAINNET unless it names a network, and other texts get no network at all. An address in the
  // path of a shop's link gives way to the one in "to=", but a second address beside a bare one or
  // in a request link does not.
  test.each<[string, object]>([
    [ann, destination()],
    [` ${ann}\n`, destination()],
    [`https://explorer.example/accounts/${ann}?page=2`, destination()],
    [`${ann}?amount=5&dt=7`, destination({ amount: '5', tag: 7 })],
    [`${ann}?amount=5&amp;dt=7`, destination({ amount: '5', tag: 7 })],
    [`${ann}?amount=5&#038;dt=7`, destination({ amount: '5', tag: 7 })],
    [`${ann}?amount=1,5`, destination({ amount: '1.5' })],
    [`${ann}?amount=1.000`, destination({ amount: '1' })],
    [`${ann}?amount=1,000.50`, destination({ amount: '1000.5' })],
    [`xrpl:${ann}?amount=1e-3`, destination({ amount: '0.001' })],
    [`xrpl://${ann}?inv=${hash}`, destination({ invoiceid: hash })],
    [`to=${ann}&network=xahau`, destination({ network: 'XAHAU' })],
    [`https://shop.example/${bob}?to=${ann}&tag=9`, destination({ tag: 9 })],
    [`xrpl://to=${ann}&amount=5&dt=7`, destination({ amount: '5', tag: 7 })],
    [`?to=${ann}&amount=5`, destination({ amount: '5' })],
    [`${ann}&amount=5`, destination({ amount: '5' })],
    [`https://shop.example/${ann}&amount=5`, destination({ amount: '5' })],
    [`${host}/detect/request:${ann}:7&amount=5`, destination({ amount: '5', tag: 7, network: 'MAINNET' })],
    [`${host}/detect/request:${ann}/7?amount=5`, destination({ amount: '5', tag: 7, network: 'MAINNET' })],
    [`${host}/detect/request:to=${ann}&amount=5`, destination({ amount: '5', network: 'MAINNET' })],
    [`${host}/detect/requ\nest:${ann}?amount=5`, destination({ amount: '5', network: 'MAINNET' })],
    [`${host}/detect/request:${ann}#7`, destination({ tag: 7, network: 'MAINNET' })],
    [`${host}/detect/${ann}/7?amount=5`, destination({ amount: '5', tag: 7 })],
    [`address=${ann}\ntag: 5`, destination({ tag: 5 })],
    [`{"address":"${ann}","tag":5}`, destination({ tag: 5 })],
    [`{"tag": "5", "address": "${ann}"}`, destination({ tag: 5 })],
    [`${ann}?dest_tag=5`, destination({ tag: 5 })],
    [`https://shop.example/?${ann}`, destination()],
    [`https://shop.example/pay?${ann}:7&amount=5#top`, destination({ amount: '5', tag: 7 })],
    [`${ann}?amount=5#dt=7`, destination({ amount: '5', tag: 7 })],
    [`https://www.kelvo.example/detect/request:${ann}?amount=5`, destination({ amount: '5', network: 'MAINNET' })],
    [`${host}/detect/request:${ann}?network=XAHAU&amount=5`, destination({ amount: '5', network: 'XAHAU' })],
    [`Lunch: ${host}/detect/request:${ann}?amount=5 Thanks!`, destination({ amount: '5', network: 'MAINNET' })],
    [`https://shop.example/pay?to=${ann}&dt=7\n25 XRP`, destination({ tag: 7 })],
    [`${ann}?amount=5&currency=USD:${bob}`, destination({ amount: '5', currency: 'USD', issuer: bob })],
    [`${ann}?amount=5&currency=USD.${bob}`, destination({ amount: '5', currency: 'USD', issuer: bob })],
    [`${ann}?amount=5&currency=USD/${bob}`, destination({ amount: '5', currency: 'USD', issuer: bob })],
    [`${ann}?amount=5&currency=${bob}:USD`, destination({ amount: '5', currency: 'USD', issuer: bob })],
    [
      `${host}/detect/request:${ann}?amount=25&network=MAINNET&issuer=${bob}&currency=USD`,
      destination({ amount: '25', network: 'MAINNET', issuer: bob, currency: 'USD' }),
    ],
    [`${ann}:123`, destination({ tag: 123 })],
    [`${ann} 123`, destination({ tag: 123 })],
    [`123\n${ann}`, destination({ tag: 123 })],
    [`Address: ${ann} Tag: 777`, destination({ tag: 777 })],
    [`${ann}\nAmount: 25 XRP\nTag: 777`, destination({ tag: 777 })],
    [`${ann}?DestinationTag=777`, destination({ tag: 777 })],
    [`${ann}?destination_tag=777&Amount=5`, destination({ amount: '5', tag: 777 })],
    [`${ann}, 777`, destination({ tag: 777 })],
    [`${ann}/777`, destination({ tag: 777 })],
    [`${ann}:tag=777`, destination({ tag: 777 })],
    [`${ann}\nTag: 777\nhttps://help.example/?tag=news&amount=5`, destination({ tag: 777 })],
    [`${ann}\nhttps://help.example/4711?tag=5`, destination()],
    [`https://shop.example/pay?dt=777&\nto=${ann}`, destination({ tag: 777 })],
    [`https://shop.example/pay?dt=777&amp;\nto=${ann}`, destination({ tag: 777 })],
    [`${ann}+777`, destination({ tag: 777 })],
    [`${ann}\nMemo ID: 777`, destination({ tag: 777 })],
    [`${ann}\nTag (required): 777`, destination({ tag: 777 })],
    [`${ann}\nTag de destino: 777`, destination({ tag: 777 })],
    [`${ann}\nTag DT 777`, destination({ tag: 777 })],
    [`${ann}\nXRP tag: 104567890`, destination({ tag: 104567890 })],
    [`${ann}\nthe same: ${xAddress(5)}`, destination({ tag: 5, xAddress: xAddress(5) })],
    [`${xAddress(5)}, memo: 100 for lunch`, destination({ doubtfulTag: '5', xAddress: xAddress(5) })],
    [`${ann}?amount=0`, destination()],
    [`${ann}?dt=0`, destination({ tag: 0 })],
    [`${ann}?dt=5 or 6`, destination({ doubtfulTag: '' })],
    [`xrpl:${ann}?dt=777 or Tag: 778`, destination({ doubtfulTag: '' })],
    [`${ann}?dt=`, destination()],
    [xAddress(0), destination({ tag: 0, xAddress: xAddress(0) })],
    [xAddress(5), destination({ tag: 5, xAddress: xAddress(5) })],
    [`${xAddress(false)}?dt=5`, destination({ tag: 5, xAddress: xAddress(false) })],
  ])('%s', (text, reading) => expect(readText(text)).toEqual(reading));

  /** The same request as a link, as a code with a bare address, as a payment link of the app, and without an address. */
  const links = (query: string) => [
    `xrpl:${ann}?${query}`,
    `${ann}?${query}`,
    `${host}/detect/request:${ann}?network=MAINNET&${query}`,
    `to=${ann}&${query}`,
  ];
  // Only the app's own link states its network, so MAINNET is added to the readings of the other
  // three. All four can then be compared with one expected object. Refused readings get the field,
  // too, which is why the tests of refusals below use `toMatchObject`.
  const readingsOf = (query: string) =>
    links(query).map((text) => ({ ...readText(text), ...(!text.includes(host) && { network: 'MAINNET' }) }));

  // `endOfAmount` decides what belongs to the number. In "5 for lunch", more letters follow "for",
  // so the value ends at "5". In "5 Kiitos!", the exclamation mark has the same effect, and
  // "thanks" is known as a word of thanks. In "1 234", a digit follows the blank, so nothing is
  // cut and the blank counts as a separator of thousands. A token name of more than three letters
  // comes back as 40 hex digits: the five bytes of RLUSD, then zeros.
  test.each<[string, object]>([
    ['1 234', { amount: '1234' }],
    ['1%20234', { amount: '1234' }],
    ['1\u202f234,50', { amount: '1234.5' }],
    ['1%C2%A0234,50', { amount: '1234.5' }],
    ["1'234.50", { amount: '1234.5' }],
    ['١٬٢٣٤٫٥', { amount: '1234.5' }],
    ['5 XRP', { amount: '5', currency: 'XRP' }],
    ['5XRP', { amount: '5', currency: 'XRP' }],
    ['5 Thanks!', { amount: '5' }],
    ['5 xrp for lunch', { amount: '5', currency: 'XRP' }],
    ['5 for lunch', { amount: '5' }],
    ['5 thanks', { amount: '5' }],
    ['5 Kiitos!', { amount: '5' }],
    ['5 MEMO: 888', { amount: '5', tag: 888 }],
    ['5.50. By Friday, please', { amount: '5.5' }],
    ['5 (lunch)', { amount: '5' }],
    ['5 NOW please', { amount: '5' }],
    ['5。お願いします', { amount: '5' }],
    ['5”', { amount: '5' }],
    ['5🙏', { amount: '5' }],
    ['5,50 XRP.', { amount: '5.5', currency: 'XRP' }],
    ['5 (XRP)', { amount: '5', currency: 'XRP' }],
    ['5&currency=XRP.', { amount: '5', currency: 'XRP' }],
    ['5&currency=XRP, thanks', { amount: '5', currency: 'XRP' }],
    [`5&currency=USD&issuer=${bob}).`, { amount: '5', issuer: bob, currency: 'USD' }],
    ['5&dt= Thanks!', { amount: '5' }],
    ['5&dt=, thanks', { amount: '5' }],
    ['5&dt=%20', { amount: '5' }],
    ['5&dt= See you at 12:30', { amount: '5', doubtfulTag: '' }],
    ['5&dt= (777)', { amount: '5', doubtfulTag: '' }],
    ['5&dt=777. Thanks 4 all', { amount: '5', doubtfulTag: '' }],
    ['5&dt=777”.', { amount: '5', tag: 777 }],
    ['5&dt=777，谢谢', { amount: '5', tag: 777 }],
    ['5)', { amount: '5' }],
    ['5 🍕', { amount: '5' }],
    ['5 Tag: 777', { amount: '5', tag: 777 }],
    ['5 tag=777', { amount: '5', tag: 777 }],
    ['5 & dt=777', { amount: '5', tag: 777 }],
    ['5 Destination tag 777', { amount: '5', tag: 777 }],
    ['5\nTag: 777', { amount: '5', tag: 777 }],
    ['5&dt=7 See you at 12:30', { amount: '5', tag: 7 }],
    [`5&issuer=${bob}&currency=USD Thanks!`, { amount: '5', issuer: bob, currency: 'USD' }],
    ['5&label=M%C3%BCller%20(Bar)%202', { amount: '5' }],
    ['5&label=Table+(4)+2 Tag: 777', { amount: '5', tag: 777 }],
    ['5&label=Shop。タグ：777', { amount: '5', tag: 777 }],
    ['5&label=Bar%20(Berlin)%202&Destination%20Tag=777', { amount: '5', tag: 777 }],
    ['5&label=Bar%20(Berlin)%202。タグ：777', { amount: '5', tag: 777 }],
    [`5&currency=AB!&issuer=${bob}`, { amount: '5', issuer: bob, currency: 'AB!' }],
    [`5&issuer=${bob}&currency=AB%21.`, { amount: '5', issuer: bob, currency: 'AB!' }],
    [`5&currency=${bob}:!!! Thanks!`, { amount: '5', issuer: bob, currency: '!!!' }],
    [`5&currency=RLUSD &issuer=${bob}`, { amount: '5', issuer: bob, currency: '524C555344'.padEnd(40, '0') }],
    ['5&label=Order #4711&dt=777', { amount: '5', tag: 777 }],
    ['5&label=Order #4711#dt=777', { amount: '5', tag: 777 }],
    ['5&label=Joe&#39;s&dt=777', { amount: '5', tag: 777 }],
    ['5#top&dt=777', { amount: '5', tag: 777 }],
    ['5&dt=#777&label=Shop', { amount: '5', tag: 777 }],
    ['5&dt=#777.', { amount: '5', tag: 777 }],
    ['5#dt=777.', { amount: '5', tag: 777 }],
    ['5&currency=#dt=777', { amount: '5', tag: 777 }],
    ['5&dt=777#utm_source=mail&utm_medium=link', { amount: '5', tag: 777 }],
    [`5&currency=AB#&issuer=${bob}`, { amount: '5', issuer: bob, currency: 'AB#' }],
    ['5&amp;amp;dt=777', { amount: '5', tag: 777 }],
    ['5&#x26;dt=777', { amount: '5', tag: 777 }],
    ['5&amp%3Bdt=777', { amount: '5', tag: 777 }],
    ['5&label=Shop\\u0026dt=777', { amount: '5', tag: 777 }],
    ['5&currency_code=JPY', { amount: '5', currency: 'JPY' }],
    [`5&currency_code=${bob}:USD`, { amount: '5', issuer: bob, currency: 'USD' }],
  ])('reads the amount %s the same in every link', (amount, reading) => {
    const expected = destination({ ...reading, network: 'MAINNET' });
    for (const found of readingsOf(`amount=${amount}`)) expect(found).toEqual(expected);
  });

  // "⏎" marks the place of the break. In "amount=2⏎0&dt=777", another parameter follows, so
  // `inValue` joins the parts to 20. In "dt=104⏎567890", nothing follows that could prove the
  // number goes on, so `aboveNumber` puts a question mark between the parts and the tag is in
  // doubt. With "25 XRP" below, letters follow the number, so the line stays apart and the tag is
  // 104.
  test.each<[string, object]>([
    ['amount=20&cur⏎rency=JPY', { amount: '20', currency: 'JPY' }],
    ['amount=20&⏎currency=JPY', { amount: '20', currency: 'JPY' }],
    ['amount=20&currency=⏎JPY', { amount: '20', currency: 'JPY' }],
    ['amount=2⏎0&dt=777', { amount: '20', tag: 777 }],
    ['dt=104⏎567890&amount=20', { amount: '20', tag: 104567890 }],
    ['amount=20&dt=104⏎567890', { amount: '20', doubtfulTag: '' }],
    ['amount=20&label=A%20very%20⏎long%20⏎name&dt=777', { amount: '20', tag: 777 }],
    // These lines stand on their own.
    ['amount=20&label=H&M⏎dt=777', { amount: '20', tag: 777 }],
    ['amount=20&dt=104⏎25 XRP', { amount: '20', tag: 104 }],
    ['amount=20⏎Tag: 777', { amount: '20', tag: 777 }],
    ['amount=20&currency=⏎Thanks!', { amount: '20' }],
  ])('reads the broken link %s, or asks for what nobody can tell', (query, reading) => {
    const expected = destination({ ...reading, network: 'MAINNET' });
    // The last form is a quoted mail: a blank before the break, and "> " at the start of the next
    // line. `lineBreak` in the query's patterns has to take in all of these characters, or they
    // would end up inside the value.
    for (const lineBreak of ['\n', '\r\n', ' \n> ']) {
      for (const found of readingsOf(query.replaceAll('⏎', lineBreak))) expect(found).toEqual(expected);
    }
  });

  test('refuses an amount that may go on in the next line', () => {
    // `aboveNumber` inserts "%20%3F%20", which is decoded to " ? ". The amount is refused and
    // shown with both parts, as neither 20 nor 20000 is certain.
    for (const found of readingsOf('amount=20\n000')) expect(found).toMatchObject({ ...invalid, amount: '20 ? 000' });
  });

  // The second column is the amount that the refusal names, and it defaults to the text as given.
  // "5 doubloons" has one word with nothing behind it, so `endOfAmount` keeps the word as a
  // possible currency. Dropping it would turn a price in another currency into 5 XRP. In "5
  // (EUR)", the cut is right behind the word, so the opening bracket stays and the closing one
  // goes. "5 25" is no grouping by thousands. XRP has no issuer, so it is refused together with
  // one.
  test.each([
    ['12.50 EUR'],
    ['12,50 €'],
    ['1 234 kr'],
    ['12,50 US$'],
    ['12 rlusd'],
    ['500 гривень'],
    ['12 euró'],
    ['500 रुपये'],
    ['12.50 EUR: lunch', '12.50 EUR'],
    ['5 euros for you, thanks', '5 euros'],
    ['5 MXN please', '5 MXN'],
    ['5 (EUR)', '5 (EUR'],
    ['5 (€)', '5 (€'],
    ['1.000,-'],
    ['1.000,- XRP'],
    ['5%'],
    ['5 doubloons'],
    ['5 doubloons.', '5 doubloons'],
    ['5 SOLO)', '5 SOLO'],
    ['5 SOLO,', '5 SOLO'],
    ['5 SOLO)!', '5 SOLO'],
    ['5 25'],
    [`5&issuer=${bob}&currency=XRP`, '5 XRP'],
    [`5&currency=TheLongestTokenNameOfAll&issuer=${bob}`, '5 TheLongestTokenNameOfAll'],
  ])('refuses the amount %s in every link, and names it', (given, amount = given) => {
    for (const found of readingsOf(`amount=${given}`)) expect(found).toMatchObject({ ...invalid, amount });
  });

  test('takes no digits behind a query for the tag', () => {
    // The last parameter names a currency, so `split` ends it at the first blank. The 777 lands in
    // the text behind the query and is suggested, but not taken as the tag. This checks the first
    // form of link only.
    const [found] = readingsOf(`amount=5&issuer=${bob}&currency=USD 777`);
    expect(found).toMatchObject({ amount: '5', doubtfulTag: '777' });
    // `behindAmount` allows up to three signs between the bracket, "=" or "≈" and the first digit.
    // "(≈ $12)" uses all three: "≈", a blank and "$".
    for (const price of ['(12 EUR)', '($12)', '(≈ $12)', '= €12']) {
      for (const other of readingsOf(`amount=5 ${price}`)) expect(other).toMatchObject({ amount: '5' });
    }
  });

  // Two different addresses are refused wherever it is unclear which one is paid, even if one of
  // them is in a parameter such as "ref". The issuer of a token is no payee, and an issuer without
  // a currency, or one that is no address, makes the whole request invalid.
  test.each([
    `${ann.slice(0, -1)}i`,
    `${host}/detect/request:${ann}?to=${bob}`,
    `${ann}?to=${bob}`,
    `${ann}?${bob}`,
    `to=${ann}&to=${bob}`,
    `https://shop.example/?ref=${bob}&address=${ann}`,
    `From: ${ann}\nTo: ${bob}`,
    `${ann}?amount=5&issuer=${bob}`,
    `${ann}?amount=5&currency=USD&issuer=nobody`,
    `https://shop.example/?issuer=${bob}&currency=USD`,
  ])('finds no recipient in %s', (text) => expect(readText(text)).toEqual(invalid));

  // A wrong tag spoils the whole reading, so that nobody pays without it. Two tags that differ are
  // a contradiction, and 0 counts as a value here: "dt=0&tag=6" must not be read as tag 6. The "½"
  // is a number to `lastSign`, so it is not cut off as a mark behind 777.
  test.each([
    `${ann}?dt=abc`,
    `${ann}?dt=1.5`,
    `${ann}?dt=4294967296`,
    `${ann}?dt=5&tag=6`,
    `${xAddress(5)}?dt=6`,
    `${ann}?dt=0&tag=6`,
    `${ann}\nTag: 5\nTag: 6`,
    `${ann}?dt={tag}`,
    `${ann}?dt=777½`,
  ])('refuses the tag in %s, and names it as the reason', (text) =>
    expect(readText(text)).toEqual({ ...invalid, hasInvalidTag: true }),
  );

  // "1,000" may be one or a thousand and is refused, whereas "1.000" reads as 1 and "1,000.50" as
  // 1000.5. The refusal keeps the amount as it was written.
  test.each(['-5', 'ten', '1,000', '25 USD', '1e999999'])(
    'refuses the amount %s, and names it as the reason',
    (amount) => expect(readText(`${ann}?amount=${amount}`)).toEqual({ ...invalid, amount }),
  );
});

describe('the tag', () => {
  /** Fields with a single line replace line breaks by spaces. */
  const forms = (text: string) => [text, text.replaceAll('\n', '\r\n'), text.replaceAll('\n', ' ')];
  // The order is that of `forms`: as written, with the line breaks of mails, and in one line. The
  // test below takes the three readings apart by their position.
  const tagsIn = (text: string) => forms(text).map((form) => readText(form));

  test.each([
    `Deposit XRP\nAddress\n${ann}\nDestination Tag\n777\nMinimum deposit: 10 XRP`,
    `Send to ${ann}. Your Destination Tag is 777.\nConfirmations: 6`,
    `Einzahlung vom 24.12.2026\nAdresse: ${ann}\nZieltag: 777\nMindestens 20 XRP`,
    `Adresse de dépôt : ${ann}\nTag de destination : 777\nDépôt minimum : 0,5 XRP`,
    `Dirección\n${ann}\nEtiqueta de destino (obligatoria)\n777\nRed XRP`,
    `MEMO/Tag: 777\nEndereço: ${ann}\nTaxa: 0,1 XRP`,
    `Адрес: ${ann}\nТег: 777\nМинимум 20 XRP`,
    `充值地址：${ann}\n标签（Tag）：７７７\n最小充值数量 10 XRP`,
    `XRPアドレス：${ann}\n宛先タグ：777\n手数料 0.1 XRP`,
    `입금 주소\n${ann}\n데스티네이션 태그\n777\n최소 20 XRP`,
    `Guten Tag,\nbitte 25 XRP an ${ann}\nTag: 777\nXRP-Netzwerk`,
    `XRP Destination Tag\n777\nXRP Address\n${ann}`,
    `Indirizzo: ${ann}\nTag destinazione: 777\nETH: ${ether}`,
    `XRP: ${ann}\nTag: 777\nXLM: ${stellar}\nMemo: 888`,
    `العنوان: ${ann}\nوسم الوجهة: \u200f٧٧٧\nالحد الأدنى 20 XRP`,
    `العلامة: 777\nالعنوان: ${ann}`,
    `Tag: *777*.\n${ann}`,
  ])('is found in %j', (text) => {
    const [asWritten, asInMail, inOneLine] = tagsIn(text);
    // The first two forms have to give the tag for certain. The third may give it or suggest it,
    // but another number, or none, fails.
    expect([asWritten, asInMail]).toEqual([destination({ tag: 777 }), destination({ tag: 777 })]);
    // Without its line break, the tag may be followed by other words. People are asked then.
    expect([destination({ tag: 777 }), destination({ doubtfulTag: '777' })]).toContainEqual(inOneLine);
  });

  test('is found after the words that the app itself uses, in all its languages', () => {
    const catalogues = readdirSync('locale').filter((name) => name.endsWith('.json'));
    // Collects the names of the catalogues with a caption that is not understood: an empty array
    // adds nothing, and a name adds itself, so a failure lists the files. Missing captions are
    // skipped. The placeholder is removed from the sentence, because the number follows on its own
    // line.
    const missed = catalogues.flatMap((name) => {
      const { global, events } = JSON.parse(readFileSync(`locale/${name}`, 'utf8'));
      const captions = [global?.destinationTag, events?.theDestinationTagIs?.replace('%{tag}', '')].filter(Boolean);
      const readings = captions.flatMap((caption) => tagsIn(`${ann}\n25 XRP\n${caption}\n777`));
      // Puts a source tag of 5 before the destination tag. A reading that takes the first number
      // behind any word for "tag" gives 5 and fails. Without this sentence in the catalogue, the
      // line is empty.
      const sender = events?.theASourceTagIs?.replace('%{tag}', '5') ?? '';
      readings.push(...tagsIn(`${ann}\n${sender}\n${captions[0] ?? 'Tag'}: 777`));
      return readings.every((reading) => 'tag' in reading && reading.tag === 777) ? [] : name;
    });
    // If no catalogue were found, `missed` would be empty, too, and the next check would pass
    // without having tested anything.
    expect(catalogues.length).toBeGreaterThan(50);
    expect(missed).toEqual([]);
  });

  // These numbers belong to invoices, dates and amounts, and they stand before the address or have
  // a caption of their own. The reading must not even suggest them. In German, "Tag" also means
  // day, so "pro Tag 3 XRP" is no caption.
  test.each([
    `Invoice 2024-117\nAmount: 25 XRP\nPay to ${ann}\nThank you!`,
    `Rechnung 117\nBetrag 25\nEmpfänger ${ann}`,
    `Guten Tag 2 Pizzas zu 25 XRP pro Tag 3 XRP Lieferung an ${ann}`,
    `XRP: ${ann}\nETH: ${ether}`,
    `Facture n° 117 du 24/12/2026\nMontant : 25 XRP\nAdresse : ${ann}`,
    `Factura 117\nImporte: 25 XRP\nPagar a: ${ann}`,
    `Fatura 117\nValor: 25 XRP\nPara: ${ann}`,
    `Счёт № 117\nСумма: 25 XRP\nПолучатель: ${ann}`,
    `发票号：117\n金额：25 XRP\n收款地址：${ann}`,
    `請求書 117\n金額：25 XRP\n送金先：${ann}`,
    `청구서 117\n금액 25 XRP\n받는 주소 ${ann}`,
  ])('is not found in %j', (text) => {
    for (const reading of tagsIn(text)) expect(reading).toEqual(destination());
  });

  // An empty `doubtfulTag` means that people are asked without a number being proposed, as for
  // "Tag: 123 456", where it is unclear which digits belong together. The invoice number that is
  // ignored before the address raises this question behind it. In "?amount=0#4711", `readParams`
  // turns the end into "&memo=4711", so 4711 is suggested, and the zero amount disappears.
  test.each([
    ['\nVerwendungszweck 4711', '4711'],
    ['\nDestinationTag: 777 (important!)', '777'],
    ['\nDestination tag 777 is no longer valid, use 888', '777'],
    ['\nPrice tag: 500', '500'],
    ['\nTag: none, amount: 50', '50'],
    ['?memo=4711', '4711'],
    ['?amount=0#4711', '4711'],
    ['?memo=Order #4711', '4711'],
    ['?extra_id=4711', '4711'],
    [`\nXLM: ${stellar}\nMemo: 888`, '888'],
    ['\nAmount: 25 XRP', ''],
    ['\n+3541234567', ''],
    ['\nMontag 12 Uhr', ''],
    ['\nInvoice 2024-117', ''],
    ['\nTag: 123 456', ''],
    ['\nXRP tag: 48213\nXLM memo: 1045678901', ''],
    ['\nSource Tag: 5', '5'],
    ['\n金额25', '25'],
  ])('is only suggested if the text behind the address is %j', (behind, doubtfulTag) => {
    for (const reading of tagsIn(ann + behind)) expect(reading).toEqual(destination({ doubtfulTag }));
  });
});

describe('the tag in a sentence with an address', () => {
  const sentences = (texts: string[]) => texts.map((text) => text.replace('%', ann));

  // In "%?777&amount=5", no parameter follows the question mark, so `queryBegin` finds the "&"
  // after the address and its number. The front keeps the address with 777, which becomes the tag.
  // Some rows also have an amount, and `toMatchObject` leaves it unchecked.
  test.each(
    sentences([
      'Can you send 25 XRP to % please? Destination tag: 777',
      '%?777&amount=5',
      'Pay %?amount=25&dt=777.',
      'Pay %?dt=777&amount=25.',
      '%?amount=1 000&dt=777, thanks!',
      'tag=777\naddress=%',
      'Kannst du 25 XRP an % schicken? Tag: 777',
      '¿Puedes enviar 25 XRP a %? Etiqueta de destino 777',
      'Можешь отправить 25 XRP на %? Тег: 777',
    ]),
  )('is found in %s', (text) => expect(readText(text)).toMatchObject({ to: ann, tag: 777 }));

  // Words around a number can change its meaning: "Tag 3 friends" is an invitation and "Price tag:
  // 25" a price. The number is then offered, but not used. With two candidates, such as 25 and
  // 777, none is offered. "777" on the same line before the address is a suggestion, whereas on a
  // line of its own it is the tag.
  test.each([
    ['Send it to % with tag 777, thanks!', '777'],
    ['Please use destination tag 777 when you send it to %', '777'],
    ['My tag is 777 and my address is %', '777'],
    ['Tag 3 friends to win! Donations: %, destination tag 777', ''],
    ['Bitte an % mit dem Zieltag 777 schicken', '777'],
    ['Tu peux envoyer 25 XRP à % ? Le tag est 777, merci !', '777'],
    ['La etiqueta es 777 y la dirección %', '777'],
    ['Il tag è 777 per %', '777'],
    ['タグは777です。アドレス：%', '777'],
    ['Missing destination tag: 25 XRP fee. %, tag: 777', ''],
    ['Memo: 100 for lunch, %', '100'],
    ['%? Tag 777', '777'],
    ['Bitte unbedingt das Tag 777 angeben! %', '777'],
    ['memo=777\naddress=%', '777'],
    ['Extra ID: 777\n%', ''],
    ['% 25\nTag 777', ''],
    ['Tag 3 friends to win! Donations: %', '3'],
    ['Memo 14 December: %', '14'],
    ['Memo: 2 pizzas, %', '2'],
    ['Memo: 14:30, %', ''],
    ['The price tag is 25 dollars. %', '25'],
    ['Price tag: 25 XRP. Pay to %', '25'],
    ['Price tag: 25. Pay to %', '25'],
    ['Tag: 24. Dezember, Spenden an %', '24'],
    ['Memo: 500 Flyer, %', '500'],
    ['Tag 3 der Reise, Spenden an %', '3'],
    ['Étiquette de prix : 25 €, %', ''],
    ['Taggez : tag 3 ou 4 amis, %', '3'],
    ['Etiqueta 500 unidades, %', '500'],
    ['Etichetta: 3 euro, %', '3'],
    ['Тег 3 друзей и %', '3'],
    ['Destination tag: 9 digits. %', '9'],
    ['Missing destination tag: 25 XRP fee. %', '25'],
    ['Tag: 123_456. %', ''],
    ['Ohne Zieltag: 25 Tage. %', '25'],
    ['Dog tag: 25. %', '25'],
    ['Letzter Tag: 31. %', '31'],
    ['价格标签：25 %', '25'],
    ['777 %', '777'],
    ['标签：3个 %', '3'],
  ])('is only suggested in %j', (text, doubtfulTag) =>
    expect(readText(text.replace('%', ann))).toEqual(destination({ doubtfulTag })),
  );
});

test('reads a very long text quickly', () => {
  // The lookbehind in `joined` lets a match start only at the first of these blanks. If it could
  // start at each of the 200,000, every start would run to the end of the blanks, about 20 billion
  // steps in total.
  expect(readText(`note=${' '.repeat(200_000)}x\n${ann}`)).toEqual(destination());
  // The digit at the end keeps `behindAmount` from matching, so it is tried at every position. Its
  // limit of 20 signs bounds each try. Without it, the work would grow with the square of the
  // length.
  for (const sign of [' ', '.', '. ']) {
    expect(readText(`${ann}?amount=5${sign.repeat(100_000)}1`)).toMatchObject(invalid);
  }
  expect(readText(`${ann}?amount=5${'&memo'.repeat(100_000)}`)).toEqual(destination({ amount: '5' }));
  // "%20dt" loses its blank in `readParams`, so the query has 30,001 parameters named "dt". The
  // values after the first go on behind the 5, and the reading has to be refused without comparing
  // for minutes.
  expect(readText(`${ann}?dt=5${'&%20dt=5 dt=5'.repeat(30_000)}`)).toMatchObject(invalid);
});

// Here the number stands before the address, next to another address, a word between caption and
// number, or a caption below it. It is not even proposed, and people are asked without a number.
test.each([
  `XLM: ${stellar}\nMemo: 888\nXRP: ${ann}`,
  `Destination Tag\nRequired\n777\n${ann}`,
  `777\nTag\n${ann}\nAddress`,
])('only suggests a tag that may belong to another address: %j', (text) =>
  expect(readText(text)).toEqual(destination({ doubtfulTag: '' })),
);

describe('secrets', () => {
  const rows = ['399150', '474506', '009147', '088773', '432160', '282843', '253738', '605430'];
  // The rows are eight groups of six digits, and they have to be found with letters or numbers in
  // front and in Arabic or Persian digits. The circled numbers would make groups of seven if they
  // counted as digits. "ﬁnger ﬂower" has ligatures and makes twelve words when repeated six times,
  // so the ligatures must be read as two letters each.
  test.each([
    `My seed (${seed}), keep it safe`,
    `${seed.slice(0, 12)}\n${seed.slice(12)}`,
    `sEdTM1uX8pu2do5XvTnutH6HsouMaM2`,
    // Web pages have invisible characters inside long words, and between words.
    `${seed.slice(0, 10)}\u00ad${seed.slice(10)}`,
    words.replaceAll('ab', 'a\u00adb'),
    words.replaceAll(' ', '\u200b'),
    `key=${key}`,
    `1. ${words.replaceAll(' ', '\n2. ')}`,
    rows.join(' '),
    rows.map((row, index) => `${'ABCDEFGH'[index]} ${row.slice(0, 3)} ${row.slice(3)}`).join('\n'),
    rows.map((row, index) => `${index + 1}. ${row}`).join('\n'),
    rows.join(' ').replace(/\d/g, (digit) => '٠١٢٣٤٥٦٧٨٩'.charAt(Number(digit))),
    rows.join(' ').replace(/\d/g, (digit) => '۰۱۲۳۴۵۶۷۸۹'.charAt(Number(digit))),
    `${'ﬁnger ﬂower '.repeat(6)}`,
    // A number in a circle is no digit of the row beside it.
    rows.map((row, index) => `${'①②③④⑤⑥⑦⑧'[index]}${row}`).join(' '),
  ])('%s', (text) => expect(holdsSecret(text)).toBe(true));

  // A false alarm would block ordinary texts. The phone number has two groups of six digits
  // instead of eight, and the sentence has 14 words, so the count of words alone must not decide.
  test.each([
    ann,
    hash,
    blob,
    `${host}/sign/${uuid}`,
    '+49 30 123456 123456',
    'Please pay the second half of the invoice by the end of this month.',
  ])('are not found in %s', (text) => expect(holdsSecret(text)).toBe(false));
});
