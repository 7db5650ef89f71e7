/**
 * Checks a request against the ledger of the selected network. The requester keeps the signature. If the request has
 * numbers of another network or of a later day, the signature could be used there or then.
 */
import { NetworkType } from '#/base/enums';
import { Localize } from '#/base/localize';
import { helpful } from '#/base/within';
import { needsNetworkId } from '#/ledger/codec/network-id';
import { CARD_LEDGERS } from '#/ledger/model/sign';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { getNextNumber } from '#/ledger/network/next-number';
import { errorOf } from '#/ledger/network/reply';
import type { Accepted, SigningCheck } from '#/services/signing/signing-run';
import { ledgersUntil, PASSCODE_LEDGERS } from './ledger-date';
import { listedSigners } from './signer-list';
import { warning } from './warning';

type Transaction = Accepted['transaction'];

/** After this number of ledgers, all signatures with the app's own expiry have expired, also those by card. */
const SOON = CARD_LEDGERS + 2 * PASSCODE_LEDGERS;

/** Warns of numbers with which the transaction could be carried out later, or on another network. */
export const checkNumbers: SigningCheck = async ({ transaction, payload }, ask) => {
  if (transaction.InstanceType === 'PseudoTransaction') return;
  const members = [
    (await hasForeignNumber(transaction)) &&
      nameOf(transaction, transaction.TicketSequence ? 'TicketSequence' : 'Sequence'),
    countsElsewhere(transaction, payload?.isMultiSign()) && nameOf(transaction, 'LastLedgerSequence'),
  ].filter((name) => name !== false);
  if (members.length === 0) return;
  const values = { members: members.join('\n'), network: NetworkService.getNetwork().name };
  const text = Localize.t('payload.foreignNumberWarning', values);
  await ask(warning(text, { type: 'error', title: Localize.t('global.danger') }));
};

const nameOf = (transaction: Transaction, name: 'Sequence' | 'TicketSequence' | 'LastLedgerSequence') =>
  `${name}: ${transaction[name] ?? '-'}`;

/** Returns `true` also if the node doesn't answer. */
async function hasForeignNumber({ Account = '', Sequence, TicketSequence, Type }: Transaction): Promise<boolean> {
  // The first transaction of an account that the ledger doesn't know yet. It is safe, because it names its network.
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
 * `true` if the signature may also be valid on the main network. Transactions of some test networks don't name their
 * network, and the account may have the same sequence number on both. A transaction that expires soon is safe.
 */
function countsElsewhere({ LastLedgerSequence }: Transaction, isMultiSign = false): boolean {
  const { networkId, type } = NetworkService.getNetwork();
  if (type === NetworkType.Main || needsNetworkId(networkId)) return false;
  // The app adds an expiry of its own, unless several people sign.
  if (LastLedgerSequence === undefined) return isMultiSign;
  return ledgersUntil(LastLedgerSequence) > SOON;
}

/**
 * Warns if the signer isn't on the signer list. The ledger would refuse the transaction with all its signatures, and
 * people would learn that much later.
 */
export const checkSigner: SigningCheck = async ({ transaction, source, payload }, ask) => {
  if (!payload?.isMultiSign() || payload.isPseudoTransaction()) return;
  const answer = listedSigners(transaction.Account ?? '');
  const listed = await helpful(answer).catch(() => [source.address]);
  if (listed.includes(source.address)) return;
  await ask(warning(Localize.t('payload.signerIsNotListed'), { title: Localize.t('global.warning') }));
};
