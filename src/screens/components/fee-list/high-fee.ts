/**
 * Tells whether a transaction costs so much that people should look twice. The network fee and the service fee are
 * added up, in drops.
 */
import { DROPS_PER_UNIT } from '#/base/drops';
import type { SignableTransaction } from '#/ledger/model/factory';
import { LedgerService } from '#/ledger/network/ledger-service';
import { feeOfType } from '#/ledger/network/network-fee';
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';

/** The highest normal cost, as a share of the balance. */
const NOTABLE_SHARE = 0.01;
/**
 * A busy network asks for more than the usual fee, and so do hooks. But a node can ask for anything, so it is only
 * believed up to this many units of the native asset, and up to this share of the balance.
 */
const DEAREST = 2;
const DEAREST_SHARE = 0.1;

type Payer = Pick<Account, 'balance'>;

const ownerReserve = () => Math.min(NetworkService.getNetworkReserve().OwnerReserve, DEAREST);

/**
 * The ledger never asks for more than one owner reserve, so a higher cost is unusual. For a small account, less is
 * already a lot.
 */
export function isCostHigh(cost: BigNumber.Value, payer?: Payer): boolean {
  const balance = payer?.balance ?? 0;
  const limit = balance > 0 ? Math.min(ownerReserve(), balance * NOTABLE_SHARE) : ownerReserve();
  return new BigNumber(cost).div(DROPS_PER_UNIT).isGreaterThan(limit);
}

interface Ask {
  /** The lowest fee that the node accepts for this transaction now, in drops, if that is known. */
  least?: BigNumber.Value;
  payer?: Payer;
}

/** Returns how many drops of a network fee are more than the ledger asks for this transaction. */
export function beyondLedgerFee(fee: BigNumber.Value, transaction: object, { least = 0, payer }: Ask = {}): BigNumber {
  const typeFee = feeOfType(transaction, LedgerService.getLedgerStatus().Fee, ownerReserve() * DROPS_PER_UNIT);
  const balance = payer?.balance || Number.POSITIVE_INFINITY;
  const asked = BigNumber.min(least, balance * DEAREST_SHARE * DROPS_PER_UNIT);
  const usual = BigNumber.min(BigNumber.max(typeFee, asked), DEAREST * DROPS_PER_UNIT);
  return BigNumber.max(new BigNumber(fee).minus(usual), 0);
}

/** `true` if the total cost is high and `fee` is the larger part of it. */
export const isMainCost = (fee: BigNumber.Value, other: BigNumber.Value, payer?: Payer): boolean =>
  new BigNumber(fee).gte(other) && isCostHigh(new BigNumber(fee).plus(other), payer);

/** Several signers sign for another account, which pays. It is `undefined` if the app doesn't have that account. */
export const payerOf = ({ Account, Delegate }: SignableTransaction, source: Account): Account | undefined =>
  !Account || Delegate || Account === source.address ? source : AccountRepository.findOne({ address: Account });
