/*
 * Answers questions about order books and pools. Both commands choose a ledger state, wrap it in a
 * view and ask what the accounts can spend in it, so the amounts follow real balances and not only
 * what the entries state.
 */
import { isValidClassicAddress } from '#/ledger/codec/address';
import { type Asset, amountOf, least, native, quantityOf } from '../amounts';
import { CommandError } from '../command-error';
import { spendable } from '../funds';
import { bookOf } from '../trade';
import { View } from '../view';
import { addressIn, type Call, type Command, ledgerOf, stateOf } from './command';

function assetIn({ request, ledger }: Call, name: string): Asset {
  const { currency, issuer } = Object(request[name]);
  // The network's own currency code means the native asset only without an issuer. A missing field
  // has no currency and is refused below.
  if (issuer === undefined && currency === ledger.network.asset) return native;
  if (typeof currency !== 'string' || !isValidClassicAddress(issuer)) {
    throw new CommandError('invalidParams', { error_message: `Invalid field '${name}'.` });
  }
  return { currency, issuer };
}

/** Lists the best price first. If the owner can't pay for all of an offer, the answer says how much is funded. */
export const bookOffers: Command = (call) => {
  const { network } = call.ledger;
  const state = stateOf(call);
  const [gets, pays] = [assetIn(call, 'taker_gets'), assetIn(call, 'taker_pays')];
  const ground = { network, view: new View(state) };
  /** The funds that each owner has left for the next offers. */
  const funds = new Map<string, ReturnType<typeof quantityOf>>();
  // The order matters, because better offers use up their owner's funds first. An owner with 100
  // and offers of 80 and 50 has the first fully funded; 20 remain, so the second shows 20 as
  // funded.
  const offers = bookOf(state, gets, pays).map(({ index, offer, price }) => {
    // Must be read before the map is set below. Only an owner's first offer tells the funds, and
    // an issuer's endless funds are left out.
    const isFirst = !funds.has(offer.Account);
    const owned = funds.get(offer.Account) ?? spendable(ground, offer.Account, gets);
    const offered = quantityOf(offer.TakerGets);
    const funded = least(owned, offered);
    funds.set(offer.Account, owned.minus(funded));
    return {
      ...offer,
      index,
      quality: price.sd(16).toFixed(),
      ...(isFirst && owned.isFinite() && { owner_funds: quantityOf(amountOf(gets, owned)).toFixed() }),
      ...(funded.lt(offered) && {
        taker_gets_funded: amountOf(gets, funded),
        taker_pays_funded: amountOf(pays, funded.times(price)),
      }),
    };
  });
  // A limit that is missing, zero or not a number falls back to 60.
  return { ...ledgerOf(call), offers: offers.slice(0, Number(call.request.limit) || 60) };
};

/** Finds the pool by its account or by its two assets. */
export const ammInfo: Command = (call) => {
  const { network } = call.ledger;
  const state = stateOf(call);
  const address = call.request.amm_account === undefined ? undefined : addressIn(call, 'amm_account');
  const [, pool] =
    [...state.entries()].find(
      ([, entry]) => entry.LedgerEntryType === 'AMM' && (!address || entry.Account === address),
    ) ?? [];
  // Covers the case without a match and also narrows the type for the code below.
  if (pool?.LedgerEntryType !== 'AMM') throw new CommandError('actNotFound');
  const ground = { network, view: new View(state) };
  const amounts = [pool.Asset, pool.Asset2].map((asset) => {
    const own = asset.issuer ? asset : native;
    // The entry doesn't store the amounts, so they come from the pool's account. For the native
    // asset this leaves out the account's reserve.
    return amountOf(own, spendable(ground, pool.Account, own));
  });
  return {
    amm: {
      account: pool.Account,
      amount: amounts[0],
      amount2: amounts[1],
      asset2_frozen: false,
      lp_token: pool.LPTokenBalance,
      trading_fee: pool.TradingFee,
    },
    ...ledgerOf(call),
  };
};
