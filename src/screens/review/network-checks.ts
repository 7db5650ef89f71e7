/**
 * What a request brings, held against the ledger of the selected network. Whoever has asked for a signature keeps it: with
 * numbers of another network, or of a later day, it counts there and then.
 */
import { NetworkType } from '#/base/enums';
import { Localize } from '#/base/localize';
import { recordOf, textOf } from '#/base/unknown';
import { needsNetworkId } from '#/ledger/codec/network-id';
import { PaymentChannelAuthorize } from '#/ledger/model/transactions/pseudo';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { getNextNumber } from '#/ledger/network/next-number';
import { errorOf } from '#/ledger/network/reply';
import { findSigners } from '#/services/signing/signers';
import type { Accepted, Check } from '#/services/signing/signing-run';
import { CARD_LEDGERS, ledgersUntil, PASSCODE_LEDGERS } from './ledger-date';
import { listedSigners } from './signer-list';

type Transaction = Accepted['transaction'];

/** Ledgers after which what the app signs by itself has expired, also by card. */
const SOON = CARD_LEDGERS + 2 * PASSCODE_LEDGERS;

/** The safe answer is to leave it. */
export const checkNumbers: Check = async ({ transaction, payload }, ask) => {
  if (transaction.InstanceType === 'PseudoTransaction') return;
  const isExpiryOpen = !payload?.isMultiSign();
  const members = [
    (await hasForeignNumber(transaction)) &&
      nameOf(transaction, transaction.TicketSequence ? 'TicketSequence' : 'Sequence'),
    countsElsewhere(transaction, isExpiryOpen) && nameOf(transaction, 'LastLedgerSequence'),
  ].filter((name) => name !== false);
  if (members.length === 0) return;
  await ask({
    type: 'error',
    title: Localize.t('global.danger'),
    text: Localize.t('payload.foreignNumberWarning', {
      members: members.join('\n'),
      network: NetworkService.getNetwork().name,
    }),
    back: Localize.t('global.back'),
    proceed: Localize.t('global.continue'),
  });
};

const nameOf = (transaction: Transaction, name: 'Sequence' | 'TicketSequence' | 'LastLedgerSequence') =>
  `${name}: ${transaction[name] ?? '-'}`;

/** Also when nobody can tell. */
async function hasForeignNumber({ Account = '', Sequence, TicketSequence, Type }: Transaction): Promise<boolean> {
  // The first one of an account that the ledger doesn't know yet. It names its network.
  if (Type === 'Import' && Sequence === 0 && !TicketSequence) return false;
  try {
    if (TicketSequence) {
      const reply = await LedgerService.getLedgerEntry({ ticket: { account: Account, ticket_seq: TicketSequence } });
      return errorOf(reply) !== undefined;
    }
    return Sequence !== undefined && Sequence !== (await getNextNumber(Account));
  } catch {
    return true;
  }
}

/**
 * Signatures of some networks don't name them, and an account may have the same numbers on a test network as on the main
 * one. What expires soon is safe.
 */
function countsElsewhere({ LastLedgerSequence }: Transaction, isExpiryOpen: boolean): boolean {
  const { networkId, type } = NetworkService.getNetwork();
  if (type === NetworkType.Main || needsNetworkId(networkId)) return false;
  if (LastLedgerSequence === undefined) return !isExpiryOpen;
  return ledgersUntil(LastLedgerSequence) > SOON;
}

/** The ledger would refuse all signatures together, long after each was given. */
export const checkSigner: Check = async ({ transaction, source, payload }, ask) => {
  if (!payload?.isMultiSign() || payload.isPseudoTransaction()) return;
  const listed = await listedSigners(transaction.Account ?? '').catch(() => [source.address]);
  if (listed.includes(source.address)) return;
  await ask({
    type: 'warning',
    title: Localize.t('global.warning'),
    text: Localize.t('payload.signerIsNotListed'),
    back: Localize.t('global.back'),
    proceed: Localize.t('global.continue'),
  });
};

/** A claim counts by the channel's own key alone. Whoever is paid with another one would deliver for nothing. */
export const checkChannel: Check = async ({ transaction, source }) => {
  if (!(transaction instanceof PaymentChannelAuthorize)) return;
  const { node } = await LedgerService.getLedgerEntry({ payment_channel: transaction.Channel });
  const key = textOf(recordOf(node).PublicKey);
  const network = NetworkService.getNetwork().name;
  if (!key) throw new Error(Localize.t('payload.channelIsNotThere', { network }));
  findSigners(source, key);
  transaction.SigningKey = key;
};
