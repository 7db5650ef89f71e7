/**
 * The first minutes of a new user.
 */
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { serveApp } from './support/app';
import { openBrowser } from './support/browser';
import { becomeUser, openFirstAccount } from './support/new-user';
import { signReview } from './support/sign-review';

const app = serveApp();
const { open } = openBrowser();

const tap = (page: Page, id: string) => page.getByTestId(id).filter({ visible: true }).tap();

test('a new user makes an account, gets test money and pays the shop', async () => {
  // The code of the NFT list takes a while to load.
  let arrive = () => {};
  // The route handler below waits for this promise, so the script of the list stays pending until
  // the test calls arrive().
  const arrival = new Promise<void>((resolve) => {
    arrive = resolve;
  });
  const prepare = (page: Page) =>
    page.route('**/assets/nfts-list-*.js', (route) => arrival.then(() => route.continue()));
  const wallet = await open(app.url, { permissions: ['notifications'], prepare });
  await becomeUser(wallet);
  await openFirstAccount(wallet);

  const shop = await open(app.backend.url);
  await shop.getByText('Coffee').tap();
  await shop.getByText('Waiting for your wallet').waitFor();
  await shop.getByText('Show it in Kelvo').tap();
  await signReview(wallet, app.ledger);
  await shop.getByText('Paid. Enjoy your coffee!').waitFor();
  await wallet.getByTestId('account-native-balance').getByText('97.999988').waitFor();

  // If people choose the tokens again before the NFT list has loaded, the tokens must stay.
  const choose = async (category: string) => {
    await tap(wallet, 'category-title');
    await tap(wallet, `category-${category}`);
  };
  const nfts = wallet.getByTestId('nft-list-container');
  await choose('NFTs');
  await wallet.getByTestId('category-title').getByText('NFTs').waitFor();
  await choose('Tokens');
  // The wait begins before arrive(), because a response that came in between would be missed and
  // the test would hang until its timeout.
  const loaded = wallet.waitForResponse(/nfts-list/);
  arrive();
  // A response is reported once its headers are there. finished() also waits for the body.
  await (await loaded).finished();
  await wallet.getByTestId('token-list-container').waitFor();
  // count() looks once and doesn't retry, so it has to follow the waits above. A list here would
  // mean that the late code had replaced the tokens.
  expect(await nfts.count()).toBe(0);
  // This shows that the list does open once its code is there, so the zero above wasn't a failed
  // load.
  await choose('NFTs');
  await nfts.waitFor();
});
