/**
 * Names the fees of a transaction that are too high. They are red, and people are asked before they pay them. All fees
 * are in drops.
 */
import { DROPS_PER_UNIT } from '#/base/drops';
import { Preferences } from '#/base/preferences';
import type { SignableTransaction } from '#/ledger/model/factory';
import { LedgerService } from '#/ledger/network/ledger-service';
import { feeOfType } from '#/ledger/network/network-fee';
import { NetworkService } from '#/ledger/network/network-service';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';

/** Nodes and the backend can ask for anything, so they aren't believed beyond this. */
const DEAREST = 2 * DROPS_PER_UNIT;

/** The highest service fee that people know. They can't lower it, so they are only asked about a higher one. */
let usualServiceFee = 0;

interface Cost {
  /** The network fee. */
  fee?: number | string;
  transaction?: object;
  payer?: Pick<Account, 'balance'>;
  /** The lowest network fee that the node accepts for this transaction now, if that is known. */
  least?: number | string;
  serviceFee?: number | string;
}

/**
 * `name` is the key of the fee's name in the catalogue. One owner reserve is a lot, because the ledger never asks for
 * more. For a small account, less is a lot.
 */
export function findHighFees({ fee = 0, serviceFee = 0, transaction, payer, least = 0 }: Cost) {
  const balance = (payer?.balance || Number.POSITIVE_INFINITY) * DROPS_PER_UNIT;
  const ownerReserve = Math.min(NetworkService.getNetworkReserve().OwnerReserve * DROPS_PER_UNIT, DEAREST);
  const aLot = Math.min(ownerReserve, balance * 0.01);
  const typeFee = feeOfType(transaction, LedgerService.getLedgerStatus().Fee, ownerReserve);
  // A busy network asks for more than the usual fee, and so do hooks. A node is believed up to a tenth of the balance.
  const asked = Math.min(Math.max(typeFee, Math.min(Number(least), balance * 0.1)), DEAREST);
  const fees = [
    { name: 'global.fee', drops: Number(fee), limit: asked + aLot },
    { name: 'events.serviceFee', drops: Number(serviceFee), limit: Math.max(usualServiceFee, aLot) },
  ] as const;
  return fees.filter(({ drops, limit }) => drops > limit);
}

/** Call it before a service fee is shown. The first one that people see is the usual one. */
export async function meetServiceFee(drops: number): Promise<void> {
  usualServiceFee = Number((await Preferences.get('USUAL_SERVICE_FEE')) ?? 0);
  if (usualServiceFee === 0) await acceptServiceFee(drops);
}

/** Call it when people have agreed to a service fee. A very high one never becomes usual. */
export async function acceptServiceFee(drops: number): Promise<void> {
  if (drops <= usualServiceFee || drops > DEAREST) return;
  usualServiceFee = drops;
  await Preferences.set('USUAL_SERVICE_FEE', String(drops));
}

/** Several signers sign for another account, which pays. It is `undefined` if the app doesn't have that account. */
export const payerOf = ({ Account, Delegate }: SignableTransaction, source: Account): Account | undefined =>
  !Account || Delegate || Account === source.address ? source : AccountRepository.findOne({ address: Account });
