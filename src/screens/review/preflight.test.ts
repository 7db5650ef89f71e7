/**
 * Tests which account signs a request, and when no other account may take its place.
 */
import { beforeAll, expect, test } from 'vitest';
import { connectApp, networkOf } from '#/ledger/network/testing';
import { Payload } from '#/services/payload/payload';
import { AccountRepository, CoreRepository } from '#/storage/repositories';
import { ReviewSession } from './review-session';

const names = ['usual', 'second', 'watched', 'locked', 'held', 'hidden'] as const;
type Name = (typeof names)[number] | 'stranger';

const addresses: Record<Name, string> = {
  usual: 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh',
  second: 'rf4VZ6LYKnPY1uaEiZF8qzD8vrW91vvjbb',
  watched: 'rrrrrrrrrrrrrrrrrrrrBZbvji',
  locked: 'rrrrrrrrrrrrrrrrrrrrrhoLvTp',
  held: 'r9cZA1mLK5R5Am25ArfXFmqgNwjZgnfk59',
  hidden: 'rPT1Sjq2YGrBMTttX4GZHjKu9dyfzbpAYe',
  stranger: 'rrrrrrrrrrrrrrrrrNAMEtxvNvQ',
};
const nameOf = (address: unknown) => Object.entries(addresses).find(([, each]) => each === address)?.[0];

beforeAll(async () => {
  await connectApp();
  const network = networkOf('MAINNET');
  for (const name of names) {
    const address = addresses[name];
    const isWatched = name === 'watched' || name === 'held';
    // Accounts on cards have no key in the vault.
    const access = isWatched
      ? ({ accessLevel: 'Readonly', encryptionLevel: 'None' } as const)
      : ({ accessLevel: 'Full', encryptionLevel: 'Physical', type: 'Tangem' } as const);
    await AccountRepository.add({ address, label: name, hidden: name === 'hidden', ...access });
    await AccountRepository.updateDetails(address, {
      id: `${address}.${network.networkId}`,
      network,
      ...(name === 'locked' && { flagsString: '{"disableMasterKey":true}' }),
      ...(name === 'held' && { regularKey: addresses.usual }),
    });
  }
  const usual = AccountRepository.findOne({ address: addresses.usual });
  if (usual) CoreRepository.setDefaultAccount(usual);
});

interface Request {
  type?: string;
  named?: Name;
  /** The account for which the Kiplet was opened. */
  kiplet?: Name;
  signers?: Name[];
  several?: true;
  more?: object;
}

const members: Record<string, object | undefined> = {
  Payment: { Destination: addresses.stranger, Amount: '5' },
  AccountDelete: { Destination: addresses.stranger },
  OfferCreate: { TakerGets: '5', TakerPays: { currency: 'USD', issuer: addresses.stranger, value: '1' } },
  CheckCash: { CheckID: 'AB'.repeat(32), Amount: '5' },
  SignIn: { TransactionType: undefined },
};

/** Returns who signs by default and for which account, or why nobody can sign. */
function answerTo({ type = 'Payment', named, kiplet, signers, several, more }: Request): string {
  const request_json = {
    TransactionType: type,
    ...members[type],
    ...(named && { Account: addresses[named] }),
    ...(several && { Fee: '20', Sequence: 1 }),
    ...more,
  };
  const meta = { uuid: '1', submit: true, multisign: several, signers: signers?.map((name) => addresses[name]) };
  const payload = Payload.fromList({ payload: { tx_type: type, request_json }, meta });
  const { draft, requiredAction, failure } = new ReviewSession(payload, kiplet && addresses[kiplet]);
  if (draft) return `${nameOf(draft.source.address)} for ${nameOf(draft.transaction.Account)}`;
  const [kind, who] = Object.values(Object(requiredAction));
  return failure ?? [kind, ...[who ?? []].flat().map((each) => nameOf(each) ?? each)].join(' ');
}

test.each<[string, Request]>([
  ['usual for usual', {}],
  ['second for second', { named: 'second' }],
  ['second for second', { named: 'second', type: 'AccountDelete' }],
  ['hidden for hidden', { named: 'hidden' }],
  ['held for held', { named: 'held', type: 'AccountDelete' }],
  // The account that the request names comes before the account of the Kiplet.
  ['second for second', { kiplet: 'second' }],
  ['second for second', { kiplet: 'second', type: 'AccountDelete' }],
  ['second for second', { kiplet: 'usual', named: 'second' }],
  ['second for second', { kiplet: 'usual', named: 'second', type: 'SetRegularKey' }],
  ['second for second', { kiplet: 'usual', signers: ['second'] }],
  ['second for second', { kiplet: 'usual', signers: ['second'], type: 'AccountSet' }],
  ['second for second', { kiplet: 'second', named: 'stranger' }],
  ['second for second', { kiplet: 'watched', named: 'second', type: 'AccountDelete' }],
  ['usual for usual', { kiplet: 'watched' }],
  ['usual for stranger', { kiplet: 'second', named: 'stranger', signers: ['usual'], several: true }],
  ['second for usual', { kiplet: 'usual', named: 'usual', several: true }],
  // Any account can pay. But if a transaction changes the account itself, no other account may take its place.
  ['usual for usual', { named: 'watched' }],
  ['usual for usual', { named: 'locked' }],
  ['FORCED_SIGNER watched', { named: 'watched', type: 'AccountDelete' }],
  ['FORCED_SIGNER stranger', { named: 'stranger', type: 'SetRegularKey' }],
  ['FORCED_SIGNER stranger', { named: 'stranger', type: 'TicketCreate', kiplet: 'second' }],
  // Another account may have an offer with the same number. If it has none, the ledger still reports a success.
  ['FORCED_SIGNER watched', { named: 'watched', type: 'OfferCancel', more: { OfferSequence: 5 } }],
  ['usual for usual', { named: 'watched', type: 'OfferCreate' }],
  ['FORCED_SIGNER watched', { named: 'watched', type: 'OfferCreate', more: { OfferSequence: 5 } }],
  ['FORCED_SIGNER second', { named: 'second', type: 'AccountSet', signers: ['usual'] }],
  // The reward or the new token would belong to another account.
  ['FORCED_SIGNER watched', { named: 'watched', type: 'ClaimReward' }],
  ['UNABLE_ACCOUNT watched', { kiplet: 'watched', type: 'ClaimReward' }],
  ['held for held', { named: 'held', type: 'ClaimReward' }],
  ['usual for usual', { type: 'ClaimReward' }],
  ['FORCED_SIGNER stranger', { named: 'stranger', type: 'MPTokenIssuanceCreate' }],
  // If the request names nobody, people choose who gets the new token, or whose check they cash.
  ['usual for usual', { kiplet: 'watched', type: 'MPTokenIssuanceCreate' }],
  ['usual for usual', { kiplet: 'watched', type: 'CheckCash' }],
  ['FORCED_SIGNER watched', { named: 'watched', type: 'CheckCash' }],
  ['FORCED_SIGNER stranger', { named: 'stranger', type: 'FutureType' }],
  ['usual for usual', { named: 'stranger', type: 'SignIn' }],
  ['LOST_KEY locked', { named: 'locked', type: 'AccountSet' }],
  ['UNABLE_ACCOUNT watched', { kiplet: 'watched', type: 'AccountDelete' }],
  ['usual for stranger', { named: 'stranger', type: 'SignerListSet', several: true }],
  ['FORCED_SIGNER stranger', { signers: ['stranger'] }],
  ['FORCED_SIGNER stranger', { signers: ['stranger'], kiplet: 'usual', type: 'AccountSet' }],
  ['LOST_KEY locked', { signers: ['locked'] }],
  // Only the account's own key can do this. 4 disables that key, and 6 gives up the right to freeze tokens.
  ['FORCED_SIGNER held', { named: 'held', type: 'AccountSet', more: { SetFlag: 4 } }],
  ['FORCED_SIGNER held', { named: 'held', type: 'AccountSet', more: { SetFlag: 6 } }],
  ['held for held', { named: 'held', type: 'AccountSet', more: { SetFlag: 8 } }],
  ['second for second', { named: 'second', type: 'AccountSet', more: { SetFlag: 4 } }],
])('finds "%s" for the request %j', (expected, request) => expect(answerTo(request)).toBe(expected));

test('the review begins as soon as the regular key of the account is known', async () => {
  const address = 'rrrrrrrrrrrrrrrrrrrn5RM1rHd';
  const request_json = { TransactionType: 'AccountSet', Account: address };
  const session = new ReviewSession(Payload.build(request_json));
  expect(session.requiredAction).toMatchObject({ kind: 'FORCED_SIGNER' });
  await AccountRepository.add({ address, label: 'new', accessLevel: 'Readonly', encryptionLevel: 'None' });
  session.onAccountUpdate();
  expect(session.requiredAction).toMatchObject({ kind: 'FORCED_SIGNER' });
  const network = networkOf('MAINNET');
  const id = `${address}.${network.networkId}`;
  await AccountRepository.updateDetails(address, { id, network, regularKey: addresses.usual });
  session.onAccountUpdate();
  expect(session).toMatchObject({ currentStep: 'Review', requiredAction: undefined, draft: { source: { address } } });
  // A review that has begun doesn't change.
  const { draft } = session;
  session.onAccountUpdate();
  expect(session.draft).toBe(draft);
});
