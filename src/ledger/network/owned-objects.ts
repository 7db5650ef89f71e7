/**
 * What an account owns in the ledger beside its trust lines. The ledger holds back a reserve for each of them.
 */
import { DecodeAccountId } from '#/ledger/model/identifiers';
import type { Message } from '#/platform/ledger-client';
import { LedgerService } from './ledger-service';
import { objectsOf } from './pages';
import { recordsOf, textOf } from './reply';

/** These have no owner among their members, and stand in nobody else's list. */
const OWNERLESS = 'SignerList';
/** Counted in other ways. */
const COUNTED_APART = ['RippleState', 'NFTokenPage'];

/** Without trust lines and NFT pages. */
export async function loadAccountObjects(address: string): Promise<Message[]> {
  return (await objectsOf(address, {})).filter((entry) => isOwned(entry, address));
}

/** Escrows, checks and channels are also listed for whom they are meant. */
function isOwned({ LedgerEntryType, Account, Owner }: Message, address: string): boolean {
  if (COUNTED_APART.includes(String(LedgerEntryType))) return false;
  return Account === address || Owner === address || LedgerEntryType === OWNERLESS;
}

const PAGES_AT_ONCE = 10;
const ACCOUNT_DIGITS = 40;

/** The index of an NFT page begins with its owner's id, so all pages of an account stand together in the ledger. */
export async function loadNFTokenPageCount(address: string): Promise<number> {
  const owner = DecodeAccountId(address);
  const isOfOwner = (index: unknown) => textOf(index)?.slice(0, ACCOUNT_DIGITS) === owner;
  let marker = owner.padEnd(64, '0');
  let count = 0;
  while (true) {
    const reply = await LedgerService.getLedgerData(marker, PAGES_AT_ONCE);
    const entries = recordsOf(reply.state);
    const end = entries.findIndex(
      ({ LedgerEntryType, index }) => LedgerEntryType !== 'NFTokenPage' || !isOfOwner(index),
    );
    count += end < 0 ? entries.length : end;
    const next = textOf(reply.marker);
    if (end >= 0 || !next || next === marker || !isOfOwner(next)) return count;
    marker = next;
  }
}
