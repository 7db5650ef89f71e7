/*
 * Checks both directions of a payment link: `requestLink` has to write exactly the expected query,
 * and `readText` has to get the same request back from it. Each row holds the request, the query
 * and the meaning.
 */
import { expect, test } from 'vitest';
import { readText } from '#/services/links/read-text';
import { requestLink } from './request-link';

const address = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';
const token = { issuer: 'rPT1Sjq2YGrBMTttX4GZHjKu9dyfzbpAYe', currency: 'USD' };

// The network is left out only for MAINNET without an amount. An amount of 0 is dropped, and
// special characters are escaped, as "!" becomes "%21".
test.each([
  [{ network: 'MAINNET' }, '', { network: 'MAINNET' }],
  [{ network: 'TESTNET', amount: '0' }, '?network=TESTNET', { network: 'TESTNET' }],
  [{ network: 'MAINNET', amount: '25' }, '?amount=25&network=MAINNET', { amount: '25', network: 'MAINNET' }],
  [
    { network: 'MAINNET', amount: '200000000000', token },
    `?amount=200000000000&network=MAINNET&issuer=${token.issuer}&currency=USD`,
    { amount: '200000000000', network: 'MAINNET', ...token },
  ],
  [{ network: 'MAINNET', token }, `?issuer=${token.issuer}&currency=USD`, { network: 'MAINNET', ...token }],
  [
    { network: 'MAINNET', token: { ...token, currency: 'AB!' } },
    `?issuer=${token.issuer}&currency=AB%21`,
    { network: 'MAINNET', ...token, currency: 'AB!' },
  ],
])('the link for %j is read back correctly', (request, query, meaning) => {
  const link = requestLink({ address, ...request });
  expect(link).toBe(`https://kelvo.example/detect/request:${address}${query}`);
  expect(readText(link)).toEqual({ type: 'XrplDestination', to: address, ...meaning });
});
