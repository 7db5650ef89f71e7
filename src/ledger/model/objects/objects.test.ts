/*
 * Checks the dates, rates and validation of the ledger objects against a fixed clock. The system
 * time is set to noon, and objects are built from raw ledger times just around it, so that the
 * edges of each time window are tested to the second. The other tests need no clock: they compare
 * the rate of an offer with the sentence told about it, and see that validation rejects.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { LedgerDateParser } from '#/ledger/model/ledger-date-parser';
import { Check } from './check';
import { Escrow } from './escrow';
import { LedgerObjects } from './index';
import { NFTokenOffer } from './nftoken-offer';
import { Offer } from './offer';
import { PayChannel } from './pay-channel';
import { Ticket } from './ticket';

afterEach(() => {
  vi.useRealTimers();
});

const noon = '2026-05-01T12:00:00.000Z';
/**
 * Raw entries count time in seconds, so these are one second before noon, noon itself and one
 * second after it.
 */
const [before, now, after] = [-1, 0, 1].map((seconds) => new LedgerDateParser(noon).toLedgerTime() + seconds);

test.each([
  ['without times', {}, { isExpired: false, canFinish: true, Date: undefined }],
  ['that may be finished from this moment on', { FinishAfter: now }, { canFinish: false, Date: noon }],
  ['that may be finished', { FinishAfter: before, CancelAfter: after }, { isExpired: false, canFinish: true }],
  ['that is too late to finish', { FinishAfter: before, CancelAfter: before }, { isExpired: true, canFinish: false }],
  ['that ends now', { CancelAfter: now }, { isExpired: false, canFinish: true, Date: noon }],
])('an escrow %s', (_, times, expected) => {
  vi.setSystemTime(noon);
  expect(new Escrow(times)).toMatchObject(expected);
});

test.each(Object.entries({ Check, PayChannel, Offer, NFTokenOffer }))(
  'a %s expires when its time has passed',
  (_, Class) => {
    vi.setSystemTime(noon);
    // The exact moment of expiry still counts as not expired, and a missing date never expires.
    const expiries = [undefined, before, now].map((Expiration) => new Class({ Expiration }).isExpired);
    expect(expiries).toEqual([false, true, false]);
  },
);

const token = (value: string, currency = 'USD') => ({ currency, value, issuer: 'rIssuer' });

// XRP amounts are strings in drops: '100000000' is 100 XRP, so 50 USD make 0.5 USD/XRP in either
// direction. Between two tokens it is `TakerGets` by `TakerPays`, 2 / 4 = 0.5. The tiny rate must
// be told without an exponent, and an amount of zero gives no rate and no sentence.
test.each([
  ['100000000', token('50'), 0.5, '0.5 USD/XRP'],
  [token('50'), '100000000', 0.5, '0.5 USD/XRP'],
  [token('2', 'EUR'), token('4'), 0.5, '0.5 EUR/USD'],
  [token('0.0000001'), '1000000', 1e-7, '0.0000001 USD/XRP'],
  [token('1'), '0', undefined, undefined],
])('an offer of %j for %j has the rate %s', (TakerGets, TakerPays, rate, told) => {
  const offer = new Offer({ Account: 'rOwner', TakerGets, TakerPays });
  expect(offer.Rate).toBe(rate);
  expect(LedgerObjects.Offer.explain.lines?.(offer, 'rOwner')[1]).toBe(
    told && `The exchange rate for this offer is ${told}`,
  );
});

test("an object has no checks, because it can't be signed", async () => {
  const validation = LedgerObjects.Ticket.validate?.(new Ticket({}), undefined as never);
  await expect(validation).rejects.toThrow('Object type Ticket does not contain validation!');
});
