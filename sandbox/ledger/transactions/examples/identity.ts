/*
 * Lists examples for DIDs and credentials. The order matters: the row that deletes the DID of
 * `bob` needs the row before it, which sets it. The examples that accept or delete a credential
 * have it issued during their preparation.
 */
import { accounts } from '../../../fixtures/accounts';
import type { Ledger } from '../../ledger';
import { textHex } from '../../seed/things';
import { send } from '../testing';
import type { Example } from './example';

const { alice, bob, bank } = accounts;
const adult = textHex('Adult');

/**
 * Returns just the members that identify the new credential. The two callers use different types,
 * so each works on its own credential.
 */
const confirm = (ledger: Ledger, CredentialType: string) => {
  send(ledger, bank, { TransactionType: 'CredentialCreate', Subject: alice.address, CredentialType });
  return { Issuer: bank.address, CredentialType };
};

export const identity: Example[] = [
  ['DIDSet', '', () => [bob, { URI: textHex('https://bob.example/did'), Data: 'AB' }], { entries: ['+DID'] }],
  ['DIDDelete', '', () => [bob, {}], { entries: ['-DID'] }],
  [
    'CredentialCreate',
    '',
    () => [bank, { Subject: bob.address, CredentialType: adult, URI: textHex('https://bank.example/adults') }],
    { entries: ['+Credential'] },
  ],
  ['CredentialAccept', '', (ledger) => [alice, confirm(ledger, adult)], {}],
  ['CredentialDelete', '', (ledger) => [alice, confirm(ledger, textHex('Baker'))], { entries: ['-Credential'] }],
];
