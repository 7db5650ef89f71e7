/*
 * Plays the wallet for the Kiplets: it launches one, submits its form, signs the request that
 * comes back and reports the outcome, until the page has its last message. Smaller tests check
 * shares, pictures and the requests of the shop. One ledger and one backend serve all tests, so
 * balances and trust lines that one case leaves behind are there for the next. The expected texts
 * repeat those of the catalogue word for word, so a new wording there needs a change here.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import { accounts } from '../../fixtures/accounts';
import { type LedgerServer, startLedger } from '../../ledger';
import { type Draft, signFor } from '../../ledger/signer';
import { type Backend, startBackend } from '..';
import { drawPicture } from '../pages/pictures';
import { offers } from '../shop';
import { kiplets, ownKiplets } from './catalogue';
import { followRequest, renderKiplet, shareOf, submitKiplet } from './page';

let ledger: LedgerServer;
let backend: Backend;
// The ledger must run first, because the backend takes it as an option and gets its list of nodes
// from it.
beforeAll(async () => {
  ledger = await startLedger({ closeSeconds: 0 });
  backend = await startBackend({ ledger });
});
afterAll(() => Promise.all([backend.close(), ledger.close()]));

/** Signs the request and submits it. */
function sign(json: object, network: string) {
  const open = ledger.node.ledger(network);
  const signed = open.submit(signFor(open, accounts.alice.seed, json as Draft));
  // Closes the ledger right after submitting, as the bank does after a deposit, so each
  // transaction is in a closed ledger before the test goes on.
  ledger.node.closeLedger(network);
  return signed;
}

const done = 'Done. Thank you!';
const { bank, mint } = accounts;
/**
 * Keys in the form `issuer.currency`, which the Kiplets split at the dot.
 */
const [dollar, pound, gold] = [`${bank.address}.USD`, `${bank.address}.GBP`, `${mint.address}.GLD`];
const noLine = 'Your account can\'t hold it yet. Press "Add a token" on the home screen first.';
const beyondLimit = "That is more than your account's limit for this token.";
const noSwap = "You can't spend that much, or nobody sells dollars for it at the moment.";

test.each<[string, Record<string, string>, string, string]>([
  ['demo.bill', { total: '84', people: '4', friend: accounts.bob.address }, 'MAINNET', done],
  ['demo.bill', { total: '84', people: '4', friend: accounts.exchange.address, tag: '12' }, 'MAINNET', done],
  [
    'demo.bill',
    { total: '84', people: '4', friend: accounts.exchange.address },
    'MAINNET',
    'The ledger refused it: tecDST_TAG_NEEDED',
  ],
  ['demo.bill', { total: '84', people: '4' }, 'MAINNET', 'Please choose who paid.'],
  ['demo.bill', { total: '84 50', people: '4' }, 'MAINNET', "84 50 can't be read as a number."],
  ['demo.bank', { action: 'DEPOSIT', token: dollar, amount: '100' }, 'MAINNET', 'It is on its way.'],
  ['demo.bank', { action: 'DEPOSIT', token: gold, amount: '1' }, 'MAINNET', 'It is on its way.'],
  ['demo.bank', { action: 'DEPOSIT', token: pound, amount: '100' }, 'MAINNET', noLine],
  ['demo.bank', { action: 'DEPOSIT', token: gold, amount: '1000' }, 'MAINNET', beyondLimit],
  ['demo.bank', { action: 'WITHDRAW', token: dollar, amount: '1' }, 'MAINNET', done],
  ['demo.stamps', { motif: 'A lighthouse' }, 'XAHAU', done],
  ['vorn.activateacc', {}, 'TESTNET', 'Your account is active, with 100 XRP.'],
  ['kelvo.tokens', { token: gold }, 'MAINNET', done],
  ['kelvo.swap', { pays: '10' }, 'XAHAU', 'You got 5 dollars.'],
  ['kelvo.swap', { pays: '0.0000001' }, 'XAHAU', noSwap],
  // The account has less than this.
  ['kelvo.swap', { pays: '50000' }, 'XAHAU', noSwap],
  ['vorn.kiplet-donation', { amount: '5' }, 'MAINNET', done],
])('the Kiplet %s with %j on %s says: %s', (kiplet, values, nodetype, expected) => {
  const { launches, requests } = backend.state;
  // People may sign with another account than the one that has opened the Kiplet.
  const token = launches.add({ kiplet, body: { account: accounts.bob.address, nodetype } });
  const talk = () => {
    const { uuid, message } = Object(submitKiplet(token, values, backend.state));
    // A Kiplet that acts by itself, such as the bank for a deposit, returns a message without a
    // `uuid`. Then there is nothing to sign.
    if (!uuid) return message;
    const request = requests.get(uuid);
    expect(request.force_network).toBe(nodetype);
    const { hash, blob, result } = sign(request.request_json, nodetype);
    requests.report(request, { signed_blob: blob, tx_id: hash });
    // The signed transaction alone doesn't end the request. The page waits for the ledger's
    // result, which is reported next.
    expect(followRequest(token, uuid, backend.state).isOver).toBe(false);
    requests.report(request, { dispatched: { result } });
    return followRequest(token, uuid, backend.state).message;
  };
  let said: unknown;
  try {
    said = talk();
  } catch (refusal) {
    // Refusals of a form are thrown, so their text is compared like any other message. A failed
    // `expect` inside `talk` lands here too, and its text then fails the comparison below.
    said = (refusal as Error).message;
  }
  expect(said).toBe(expected);
});

// With "." as the separator, `84,50` still counts as 84.5, and 84.5 / 4 = 21.125, while `1.200` is
// 1.2. With ",", the dot only groups digits: `1.200,40` is 1200.4, and a quarter of it is 300.1.
test.each([
  ['84,50', '.', '21.125 XRP'],
  ['84,50', ',', '21.125 XRP'],
  ['1.200', '.', '0.3 XRP'],
  ['1.200,40', ',', '300.1 XRP'],
])('a share of %s, with "%s" as the decimal separator, is %s', (total, separator, amount) => {
  const token = backend.state.launches.add({ kiplet: 'demo.bill', body: { nodetype: 'MAINNET' } });
  expect(shareOf(token, { total, people: '4', separator }, backend.state)).toMatchObject({ amount });
});

test('gives nothing away on the network of a public node', () => {
  const { launches, nodes } = backend.state;
  const publicNode = 'wss://test.example';
  // A copy, so that the other tests keep the sandbox's own nodes. The public node is in the list
  // for TESTNET, so being listed there must not be enough to get the form.
  const state = { ...backend.state, nodes: { ...nodes, TESTNET: [publicNode] } };
  const pageFor = (nodetype: string, nodewss?: string) => {
    const body = { account: accounts.bob.address, nodetype, nodewss };
    return JSON.stringify(renderKiplet(launches.add({ kiplet: 'vorn.activateacc', body }), state));
  };
  expect(pageFor('TESTNET', publicNode)).toContain('public faucet');
  expect(pageFor('TESTNET', publicNode)).not.toContain('Fund this account');
  expect(pageFor('MAINNET', nodes.MAINNET[0])).toContain('Fund this account');
});

test.each([
  ['Blue hour', 'Blue hour', true],
  ['Blue hour', 'First snow', false],
  // People name their own stamps.
  ['__proto__', 'Blue hour', false],
])('NFTs called %s and %s have the same sky: %s', (one, other, isSame) => {
  const skyOf = (name: string, id: string) =>
    /fill="([^"]+)"/.exec(drawPicture(`/pictures/postcard/${encodeURIComponent(`${id} ${name}`)}`) ?? '')?.[1];
  // Without this check, two pictures without any fill would both give `undefined` and count as the
  // same sky.
  expect(skyOf(one, '0A')).toMatch(/^#/);
  expect(skyOf(one, '0A') === skyOf(other, '0B')).toBe(isSame);
});

test('each Kiplet has a picture of its own, which is more than a letter', () => {
  const all = [...kiplets, ...ownKiplets].filter(({ page }) => page !== 'token');
  const pictures = new Set(all.map(({ title }) => drawPicture(`/pictures/tile/${encodeURIComponent(title)}`)));
  // The set merges equal pictures, so its size falls below the number of Kiplets as soon as two of
  // them share one.
  expect(pictures.size).toBe(all.length);
  expect([...pictures].filter((picture) => picture?.includes('<text'))).toEqual([]);
});

test.each(offers.filter(({ request }) => !request.tx_type))(
  "the ledger accepts the shop's request: $title",
  ({ request }) => {
    expect(sign(request.request_json, 'XAHAU').result).toBe('tesSUCCESS');
  },
);
