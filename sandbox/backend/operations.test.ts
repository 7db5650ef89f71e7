/*
 * Calls the methods of the app's `BackendService` against the sandbox's backend, and checks that
 * the answers have the shape and values that the screens need. A table holds one row per case,
 * with a name, a call and the expected answer, and a single test body runs them all. The
 * expectations rest on the sandbox's demo data, such as the accounts from the fixtures and the
 * prices in market-calls.ts, so a change there can break a row here. A separate test compares the
 * networks.
 */
import { expect, test } from 'vitest';
import { BackendService } from '#/services/backend-service';
import { NetworkRepository } from '#/storage/repositories';
import { accounts } from '../fixtures/accounts';
import { sampleTranslation } from './market-calls';
import { serveBackend } from './testing';

// Called at the top level, before any test is defined, because all of the calls below need the
// sandbox's backend to answer them.
serveBackend();
/**
 * The rows use these accounts for their roles: the shop is approved, the spammer blocked, the scam
 * has an advisory, the exchange demands a destination tag, and the bank issues currencies.
 */
const { bank, shop, scam, exchange, spammer } = accounts;
/**
 * Has the 64 hexadecimal digits of a token identifier: 8 + 39 + 1 + 14 + 2. The last two, 2A, are
 * 42 in decimal, which is the number in the expected name "Postcard #42".
 */
const token = `00080000${'0'.repeat(39)}1${'0'.repeat(14)}2A`;

/** The members that the screens use. Calls without an answer resolve to `undefined`. */
test.each<[string, () => Promise<unknown>, unknown]>([
  ['getAddressInfo', () => BackendService.getAddressInfo(shop.address), { name: 'Demo Shop', kycApproved: true }],
  ['getAddressInfo, blocked', () => BackendService.getAddressInfo(spammer.address), { name: undefined, blocked: true }],
  ['getAccountAdvisory', () => BackendService.getAccountAdvisory(scam.address), { danger: 'CONFIRMED' }],
  ['getAccountAdvisory, tag', () => BackendService.getAccountAdvisory(exchange.address), { force_dtag: true }],
  ['lookup', () => BackendService.lookup('alice$pay.example'), { matches: [{ source: 'payid', tag: undefined }] }],
  [
    'getCuratedIOUs',
    () => BackendService.getCuratedIOUs({ issuer: bank.address }),
    {
      details: [
        {
          name: 'Demo Bank',
          currencies: [{ currency: 'USD', name: 'US dollar' }, { currency: 'EUR' }, { currency: 'GBP' }],
        },
      ],
    },
  ],
  ['isVettedCurrency', () => BackendService.isVettedCurrency(bank.address, 'USD'), true],
  ['isVettedCurrency, unknown', () => BackendService.isVettedCurrency(bank.address, 'JPY'), false],
  ['getCurrencyRate', () => BackendService.getCurrencyRate('EUR'), { rate: 0.4524, code: 'EUR', symbol: '€' }],
  [
    'getCurrenciesList',
    () => BackendService.getCurrenciesList(),
    {
      currencies: { popular: expect.arrayContaining([{ code: 'USD', name: 'US Dollar' }]) },
    },
  ],
  ['getServiceFee', () => BackendService.getServiceFee({}), { availableFees: [{ type: 'LOW', value: '0' }] }],
  [
    'getLiquidityBoundaries',
    () => BackendService.getLiquidityBoundaries(bank.address, 'USD'),
    {
      options: { maxSpreadPercentage: 4 },
    },
  ],
  [
    'getNFTDetails',
    () => BackendService.getNFTDetails(shop.address, [token]),
    {
      tokenData: { [token]: { name: 'Postcard #42' } },
    },
  ],
  ['getNFTOffered', () => BackendService.getNFTOffered(shop.address), []],
  [
    'getTranslation',
    () => BackendService.getTranslation(sampleTranslation),
    {
      meta: { valid: true },
      translation: { global: { cancel: '[Cancel]' } },
    },
  ],
  ['getTranslation, unknown', () => BackendService.getTranslation('x'), { meta: { valid: false }, translation: {} }],
  [
    'getKipletStoreListings',
    () => BackendService.getKipletStoreListings('message,all'),
    {
      message: { id: 1, app: { identifier: 'demo.bill' } },
      categories: {
        all: expect.arrayContaining([expect.objectContaining({ identifier: 'demo.workbench' })]),
        recent: [],
      },
    },
  ],
  ['getKipletShortList', () => BackendService.getKipletShortList(), { apps: [] }],
  ['getKipletInfo', () => BackendService.getKipletInfo('demo.stamps'), { networks: ['XAHAU', 'XAHAUTESTNET'] }],
  [
    'getKipletLaunchToken',
    () => BackendService.getKipletLaunchToken('demo.bill', {}),
    {
      ott: expect.any(String),
      permissions: { commands: expect.arrayContaining(['READY']), special: [] },
    },
  ],
  ['getThirdPartyApps', () => BackendService.getThirdPartyApps(), []],
  ['revokeThirdPartyPermission', () => BackendService.revokeThirdPartyPermission('Demo Shop'), undefined],
  ['privateAccountInfo', () => BackendService.privateAccountInfo('rA', 'Mine', true), { push: true }],
  ['getMultiAddressNativeInfo', () => BackendService.getMultiAddressNativeInfo(['rA']), { rA: { hasPush: false } }],
  ['addAccount', () => BackendService.addAccount('rA', 'AB'), {}],
  ['addTransaction', () => BackendService.addTransaction('AB', { node: 'wss://n', key: 'MAINNET' }), undefined],
  ['addSignedTxBlob', () => BackendService.addSignedTxBlob('A', 'B', 'C', 'D', 'MAINNET'), undefined],
  ['auditTrail', () => BackendService.auditTrail('rA', { reason: 'I know them.' }), undefined],
  ['updateDevice', () => BackendService.updateDevice({ devicePushToken: 'T' }), undefined],
])('%s', async (_, call, expected) => {
  // Each row holds a function instead of a promise, so its request starts here, when its own test
  // runs, and not while the table is being built.
  const answer = await call();
  // Objects only need to contain the expected members, so the backend may return more. Arrays have
  // to match in length, which is why `[]` demands an empty list, and why rows with long lists use
  // `arrayContaining`. An expected `{}` accepts any object. The other branch compares `true`,
  // `false` and `undefined` exactly.
  if (typeof expected === 'object') expect(answer).toMatchObject(expected as object);
  else expect(answer).toBe(expected);
});

test('new installations already have the same networks as the backend', async () => {
  // `getNetworkChanges` gets the networks from `/rails`, and an empty object means that there is
  // nothing to update. The test fails if that call and the app's initial networks drift apart, for
  // example when an endpoint or a color is changed on one side only.
  expect(NetworkRepository.getNetworkChanges(await BackendService.getNetworkRails())).toEqual({});
});
