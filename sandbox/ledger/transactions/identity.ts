/**
 * Transactions with which accounts describe themselves, or confirm something about others.
 */
import { disown, findAccount, own } from '../accounts';
import type { Credential, DID } from '../entries';
import { has } from '../flags';
import { credentialKey, didKey } from '../keys';
import { demand, refuse } from '../results';
import { hasExpired } from '../time';
import { transactionType } from './transaction-type';

/**
 * These names serve both as fields of the transaction and as fields of the stored entry, which
 * lets didSet copy them in a loop.
 */
const didFields = ['Data', 'DIDDocument', 'URI'] as const;

export const didSet = transactionType({
  asset: 'XRP',
  optional: didFields,
  apply(context) {
    const { tx, view } = context;
    const index = didKey(tx.Account);
    // An empty text counts as given, because it asks for a deletion. Only missing fields are left
    // out.
    const given = didFields.filter((name) => tx[name] !== undefined);
    demand(given.length > 0, 'temEMPTY_DID');
    const known = view.find('DID', index);
    const did: DID = known ?? { LedgerEntryType: 'DID', Account: tx.Account, Flags: 0, OwnerNode: '0' };
    // An empty text deletes the old value.
    for (const name of given) did[name] = tx[name] || undefined;
    // This looks at the result, not at the transaction: if a DID has only a URI and the
    // transaction empties it, nothing would remain, so it is refused. DIDDelete is the way to
    // remove the whole entry.
    demand(
      didFields.some((name) => did[name]),
      'tecEMPTY_DID',
    );
    // Only a new entry adds to what the account owns. Counting an update too would leave a surplus
    // after didDelete, which calls disown once.
    if (!known) own(context);
    view.set(index, did);
  },
});

export const didDelete = transactionType({
  asset: 'XRP',
  apply({ tx, view }) {
    const index = didKey(tx.Account);
    // Without an entry there is nothing to give back, so this must come before disown.
    demand(view.find('DID', index), 'tecNO_ENTRY');
    view.delete(index);
    disown(view, tx.Account);
  },
});

const isAccepted = 0x0001_0000;

/** Returns who has the reserve for the credential: the subject after accepting it, before that the issuer. */
const keeperOf = ({ Flags, Subject, Issuer }: Credential) => (has(Flags, isAccepted) ? Subject : Issuer);

export const credentialCreate = transactionType({
  asset: 'XRP',
  required: ['CredentialType', 'Subject'],
  optional: ['Expiration', 'URI'],
  apply(context) {
    const { tx, view, now } = context;
    const { Account, CredentialType, Expiration, Subject, URI } = tx;
    demand(CredentialType !== '', 'temMALFORMED');
    demand(findAccount(view, Subject), 'tecNO_TARGET');
    demand(!hasExpired(tx, now), 'tecEXPIRED');
    // Subject, issuer and type together identify a credential, in this order, so an issuer can
    // give a subject only one of each type.
    const index = credentialKey(Subject, Account, CredentialType);
    demand(!view.find('Credential', index), 'tecDUPLICATE');
    // The issuer carries the reserve until the subject accepts. A credential for oneself counts as
    // accepted from the start, and the keeper is the same account either way.
    own(context);
    view.set(index, {
      LedgerEntryType: 'Credential',
      CredentialType,
      Expiration,
      Flags: Subject === Account ? isAccepted : 0,
      Issuer: Account,
      IssuerNode: '0',
      Subject,
      SubjectNode: '0',
      URI,
    });
  },
});

export const credentialAccept = transactionType({
  asset: 'XRP',
  required: ['CredentialType', 'Issuer'],
  apply(context) {
    const { tx, view, now } = context;
    // The sender is the subject here, so its address comes first in the key.
    const credential =
      view.find('Credential', credentialKey(tx.Account, tx.Issuer, tx.CredentialType)) ?? refuse('tecNO_ENTRY');
    demand(!has(credential.Flags, isAccepted), 'tecDUPLICATE');
    demand(!hasExpired(credential, now), 'tecEXPIRED');
    // Acceptance moves the reserve from the issuer to the subject. The flag has to change along
    // with it, because keeperOf relies on it when the credential is deleted.
    disown(view, tx.Issuer);
    own(context);
    credential.Flags = isAccepted;
  },
});

export const credentialDelete = transactionType({
  asset: 'XRP',
  required: ['CredentialType'],
  optional: ['Issuer', 'Subject'],
  apply({ tx, view, now }) {
    // A party that isn't named is the sender. An issuer thus gives only the Subject, a subject
    // only the Issuer, and an outsider has to give both.
    const { Account, CredentialType, Issuer = Account, Subject = Account } = tx;
    const index = credentialKey(Subject, Issuer, CredentialType);
    const credential = view.find('Credential', index) ?? refuse('tecNO_ENTRY');
    // Outsiders may clear away a credential only after it has expired. Its issuer and its subject
    // may delete it at any time.
    demand([Issuer, Subject].includes(Account) || hasExpired(credential, now), 'tecNO_PERMISSION');
    view.delete(index);
    disown(view, keeperOf(credential));
  },
});
