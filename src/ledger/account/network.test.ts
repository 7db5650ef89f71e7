/*
 * Checks fee calculation, the filling in of missing fields, and signing with submission, without a
 * network. Each test makes a fake client with nodeWith, whose canned answers and state stand for a
 * node, and passes it where a real client would go. The recorded requests show afterwards what was
 * sent to the node.
 */
import { expect, test } from 'vitest';
import type { LedgerClient } from '#/platform/ledger-client';
import { AccountLib } from './index';

const { utils, derive, signAndSubmit, prefilledSignAndSubmit } = AccountLib;
/**
 * A passphrase gives the same account in each run, so no key has to be stored here.
 */
const alice = derive.passphrase('alice');
/**
 * With this id among the amendments, the fee comes from the path for networks with hooks.
 */
const hooks = 'ECE6819DBA5DB528F1A241695F5A9811EF99467CDE22510954FD357780BBD078';

/** A client whose node answers from a table. It records the requests. */
function nodeWith({ amendments = [] as string[], fee = {}, networkId = 0, sequence = 5 }) {
  const asked: Record<string, unknown>[] = [];
  // The keys are the commands of the requests. A sequence of 0 stands for an account that the
  // ledger doesn't have.
  const answers: Record<string, object> = {
    ledger: {},
    ledger_entry: { node: { Amendments: amendments } },
    account_info: sequence ? { account_data: { Sequence: sequence } } : { error: 'actNotFound' },
    fee: { drops: { base_fee: '321' } },
    submit: { engine_result: 'tesSUCCESS' },
  };
  // There is no destroy method, because withClient doesn't close a client that was passed to it.
  const client = {
    send: async (request: Record<string, unknown>) => {
      asked.push(request);
      return answers[String(request.command)];
    },
    definitions: async () => undefined,
    getState: () => ({ server: { uri: 'wss://node', networkId }, ledger: { last: 100 }, fee }),
  };
  return { client: client as unknown as LedgerClient, asked };
}

// The first row is 12 + 8 = 20. In the second, the fallback of 50000 plus 8 is cut back to 50000.
test.each<[string, object, string[], unknown, string]>([
  ['the average and a margin', { avg: 12 }, [], undefined, '20'],
  ['the highest, where nothing is known', {}, [], undefined, '50000'],
  ['nothing, where it depends on a transaction', { avg: 12 }, [hooks], undefined, '0'],
  ['what the node says of the transaction', {}, [hooks], { TransactionType: 'Payment' }, '321'],
])('calculates the fee %s', async (_, fee, amendments, transaction, expected) => {
  const { client } = nodeWith({ fee, amendments });
  await expect(utils.networkTxFee(client, transaction as object)).resolves.toBe(expected);
});

test('fills in the missing fields of a transaction', async () => {
  const { client } = nodeWith({ networkId: 21337, fee: { avg: 12 }, sequence: 0 });
  const { txValues, networkInfo } = await utils.accountAndLedgerSequence(client, alice);
  // The last known ledger is 100, so the transaction expires after ledger 120. The unknown account
  // gets Sequence 0 here, but undefined in networkInfo.
  expect(txValues).toEqual({
    Account: alice.address,
    NetworkID: 21337,
    Sequence: 0,
    LastLedgerSequence: 120,
    Fee: '20',
  });
  expect(networkInfo.accountSequence).toBeUndefined();
});

test('signs and submits', async () => {
  const { client, asked } = nodeWith({ fee: { avg: 12 } });
  const { tx_blob, tx_id, response } = await prefilledSignAndSubmit(
    { TransactionType: 'AccountSet', Sequence: 9 },
    client,
    alice,
  );
  // The given Sequence of 9 wins over the account's 5.
  expect(AccountLib.binary.decode(tx_blob)).toMatchObject({ Account: alice.address, Sequence: 9, Fee: '20' });
  expect(tx_id).toBe(utils.computeBinaryTransactionHash(tx_blob));
  expect(response).toEqual({ engine_result: 'tesSUCCESS' });
  expect(asked.at(-1)).toEqual({ command: 'submit', tx_blob });
  // A list of signers doesn't tell which account sends the transaction, so Account must be given.
  await expect(prefilledSignAndSubmit({}, client, [alice])).rejects.toThrow('Account field should be specified');
  await expect(signAndSubmit({}, '', alice)).rejects.toThrow('The first parameter');
});
