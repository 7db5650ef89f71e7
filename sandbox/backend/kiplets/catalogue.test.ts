import { afterAll, beforeAll, expect, test } from 'vitest';
import { accounts } from '../../fixtures/accounts';
import { type LedgerServer, startLedger } from '../../ledger';
import { type Draft, signFor } from '../../ledger/signer';
import { type Backend, startBackend } from '..';
import { offers } from '../shop';
import { submitKiplet } from './page';

let ledger: LedgerServer;
let backend: Backend;
beforeAll(async () => {
  ledger = await startLedger({ closeSeconds: 0 });
  backend = await startBackend({ ledger });
});
afterAll(() => Promise.all([backend.close(), ledger.close()]));

/** What the ledger says when somebody signs the request. */
function sign(json: object, network: string) {
  const open = ledger.node.ledger(network);
  return open.submit(signFor(open, accounts.alice.seed, json as Draft)).result;
}

test.each<[string, Record<string, string>, string, string]>([
  ['demo.bill', { total: '84', people: '4', friend: accounts.bob.address }, 'MAINNET', 'tesSUCCESS'],
  ['demo.bill', { total: '84', people: '4' }, 'MAINNET', 'Please choose who paid.'],
  ['demo.bank', { action: 'DEPOSIT', amount: '100' }, 'MAINNET', 'It is on its way.'],
  ['demo.bank', { action: 'WITHDRAW', amount: '1' }, 'MAINNET', 'tesSUCCESS'],
  ['demo.stamps', { motif: 'A lighthouse' }, 'XAHAU', 'tesSUCCESS'],
  ['vorn.activateacc', {}, 'TESTNET', 'Your account is active: 100 coins are in it.'],
  ['kelvo.tokens', { token: `${accounts.mint.address}.GLD` }, 'MAINNET', 'tesSUCCESS'],
  ['kelvo.swap', { pays: '10', gets: '0.25' }, 'XAHAU', 'tesSUCCESS'],
  ['vorn.kiplet-donation', { amount: '5' }, 'MAINNET', 'tesSUCCESS'],
])('%s with %j on %s: %s', (kiplet, values, nodetype, expected) => {
  const { launches, requests } = backend.state;
  const token = launches.add({ kiplet, body: { account: accounts.alice.address, nodetype } });
  let said: unknown;
  try {
    const { uuid, message } = Object(submitKiplet(token, values, backend.state));
    said = uuid ? sign(requests.get(uuid).request_json, nodetype) : message;
  } catch (refusal) {
    said = (refusal as Error).message;
  }
  expect(said).toBe(expected);
});

test.each(offers.filter(({ request }) => !request.tx_type))('the shop: $title', ({ request }) => {
  expect(sign(request.request_json, 'XAHAU')).toBe('tesSUCCESS');
});
