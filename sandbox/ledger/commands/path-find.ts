/**
 * Finds ways to pay: with each asset that the payer has, directly through its issuer or through one order book.
 */
import { BigNumber } from '#/platform/decimal';
import { type Amount, type Asset, amountOf, assetOf, isSameAsset, native, quantityOf } from '../amounts';
import { CommandError } from '../command-error';
import { passOn, room, spendable } from '../funds';
import type { Ledger } from '../ledger';
import { entriesOf } from '../owned-entries';
import type { Session } from '../session';
import { trade } from '../trade';
import { View } from '../view';
import { addressIn, type Call, type Command, ledgerOf, type Reply, type Request } from './command';

const endless = new BigNumber(Number.POSITIVE_INFINITY);

/** The first answer is incomplete, as on public nodes. The search goes on until it is closed or another one begins. */
export const pathFind: Command = (call) => {
  const { session, request } = call;
  if (request.subcommand === 'create') {
    const found = search(call);
    session.pathRequest = request;
    setImmediate(() => session.pathRequest === request && tellPaths(call.ledger, session));
    return { ...found, full_reply: false };
  }
  const current = session.pathRequest;
  if (!current) throw new CommandError('noPathRequest');
  if (request.subcommand === 'close') session.pathRequest = undefined;
  return { ...search({ ...call, request: current }), full_reply: true };
};

/** Searches once, without updates. */
export const ripplePathFind: Command = (call) => ({ ...search(call), ...ledgerOf(call), full_reply: true });

/** Sends an update, because each new ledger may bring other ways to pay. */
export function tellPaths(ledger: Ledger, session: Session): void {
  const request = session.pathRequest;
  if (!request) return;
  session.send({ ...search({ ledger, session, request }), full_reply: true, id: request.id, type: 'path_find' });
}

function search(call: Call): Reply {
  const { ledger, request } = call;
  const source_account = addressIn(call, 'source_account');
  const destination_account = addressIn(call, 'destination_account');
  const destination_amount = amountIn(request, 'destination_amount');
  const alternatives = assetsOf(ledger, source_account).flatMap((asset) => {
    const paid = costOf(ledger, source_account, destination_account, asset, destination_amount);
    if (!paid) return [];
    // Nodes name the payer as the issuer of the source amount, and the path begins with the real issuer.
    const source_amount = amountOf(asset.issuer ? { ...asset, issuer: source_account } : asset, paid);
    return { paths_canonical: [], paths_computed: pathsOf(asset, assetOf(destination_amount), ledger), source_amount };
  });
  return { alternatives, destination_account, destination_amount, source_account };
}

function amountIn(request: Request, name: string): Amount {
  const amount = request[name];
  const value = typeof amount === 'string' ? amount : Object(amount).value;
  if (typeof value !== 'string' || !quantityOf(value).gt(0)) throw new CommandError('invalidParams');
  return amount as Amount;
}

function assetsOf(ledger: Ledger, address: string): Asset[] {
  const lines = entriesOf(ledger.entries, address).flatMap((entry) =>
    entry.LedgerEntryType === 'RippleState' ? [entry] : [],
  );
  const tokens = lines.map(({ LowLimit, HighLimit }) => {
    const { currency, issuer } = LowLimit.issuer === address ? HighLimit : LowLimit;
    return { currency, issuer };
  });
  return [native, ...tokens];
}

/**
 * Makes the payment on a copy of the ledger and returns what it cost. Returns `undefined` if not all of the amount
 * arrives.
 */
function costOf({ entries, network, last }: Ledger, from: string, to: string, asset: Asset, amount: Amount) {
  const ground = { view: new View(entries), network, now: last.closeTime };
  const [wanted, most] = [assetOf(amount), quantityOf(amount)];
  // The native asset can be paid directly, without a path.
  if (isSameAsset(asset, wanted) && !asset.issuer) return undefined;
  if (room(ground, to, wanted).lt(most)) return undefined;
  const before = spendable(ground, from, asset);
  const got = isSameAsset(asset, wanted)
    ? passOn(ground, asset, from, to, { most, budget: endless })
    : trade(ground, { taker: from, receiver: to, wanted, most, given: asset, budget: endless }).got;
  return got.gte(most) ? before.minus(spendable(ground, from, asset)) : undefined;
}

/** Bits that tell what a step of a path has: an account, a currency, or a currency with an issuer. */
const [accountStep, currencyStep, tokenStep] = [0x01, 0x10, 0x30];

function pathsOf(given: Asset, wanted: Asset, { network }: Ledger): Reply[][] {
  if (isSameAsset(given, wanted)) return [];
  const step = (type: number, names: Reply) => ({ ...names, type, type_hex: type.toString(16).padStart(16, '0') });
  return [
    [
      ...(given.issuer ? [step(accountStep, { account: given.issuer })] : []),
      wanted.issuer ? step(tokenStep, { ...wanted }) : step(currencyStep, { currency: network.asset }),
    ],
  ];
}
