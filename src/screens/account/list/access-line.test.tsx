/*
 * Renders the line to static markup for three kinds of account and compares the visible texts with
 * the expected ones. The access comes from the real `accessAmong`, so a change of its texts shows
 * up here too.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { accessAmong } from '#/screens/components/account-access';
import type { Account } from '#/storage/models/account';
import { AccessLine } from './access-line';

const flags = { disableMasterKey: true };

test.each([
  ['the app has no key for it', { flags }, false, 'Read only (Master key disabled)'],
  ['the app has its regular key', { flags }, true, 'Full access'],
  ['it is hidden', { hidden: true }, true, 'Full access, Hidden'],
])('shows the access to an account when %s', (_, fields, isSignable, expected) => {
  const account = { address: 'r1', label: 'Savings', accessLevel: 'Full', ...fields } as Account;
  const signable = isSignable ? [account] : [];
  const markup = renderToStaticMarkup(<AccessLine account={account} accessOf={accessAmong([account], signable)} />);
  // Takes each run of text that stands right before a `<`, which leaves out the tags themselves.
  // Two facts become `Full access, Hidden`.
  expect(markup.match(/[^<>]+(?=<)/g)?.join(', ')).toBe(expected);
});
