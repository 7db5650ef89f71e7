import { renderToStaticMarkup } from 'react-dom/server';
import { expect, test } from 'vitest';
import { accessAmong } from '#/screens/components/account-access';
import type { Account } from '#/storage/models/account';
import { AccessLine } from './access-line';

const flags = { disableMasterKey: true };

test.each([
  ['nobody holds the key', { flags }, false, 'Read only (Master key disabled)'],
  ['the regular key is here', { flags }, true, 'Full access'],
  ['it is hidden', { hidden: true }, true, 'Full access, Hidden'],
])('the access to an account when %s', (_, fields, isSignable, expected) => {
  const account = { address: 'r1', label: 'Savings', accessLevel: 'Full', ...fields } as Account;
  const signable = isSignable ? [account] : [];
  const markup = renderToStaticMarkup(<AccessLine account={account} accessOf={accessAmong([account], signable)} />);
  expect(markup.match(/[^<>]+(?=<)/g)?.join(', ')).toBe(expected);
});
