/**
 * Transactions that end what earlier ones have made, so that the history has nearly every type of transaction.
 */
import { accounts } from '../../fixtures/accounts';
import { channelKey, checkKey, nftOfferKey, nftPageKey, uriTokenKey } from '../keys';
import { keyOf } from '../signer';
import type { Seeder } from './index';
import { day, dollars, textHex } from './things';

const { alice, bob, mint, shop, departed, full, guard } = accounts;

/**
 * The flag of a claim that asks to close the channel. The same bit has other meanings in other
 * types of transaction, so it must not be reused for them.
 */
const closesChannel = 0x0002_0000;

/** Sends pairs of transactions: the first one makes something, and the second one ends it. */
export function endThings({ send, ledger }: Seeder): void {
  const check = { TransactionType: 'CheckCreate', SendMax: '2000000' };
  // The key of a check is made from the account that wrote it and the number that `send` returns.
  // That is why alice's address goes with her check, although bob cashes it.
  const cashed = checkKey(alice.address, send(alice, { ...check, Destination: bob.address }));
  const cancelled = checkKey(bob.address, send(bob, { ...check, Destination: alice.address }));
  // Less than the maximum may be cashed: 1.5 of 2 units here. The check is used up all the same.
  send(bob, { TransactionType: 'CheckCash', CheckID: cashed, Amount: '1500000' });
  send(alice, { TransactionType: 'CheckCancel', CheckID: cancelled });

  // Both times count from the last closed ledger, and no ledger closes before the escrows are
  // made. They can be finished after 10 seconds, and the second one can be cancelled after 20.
  const escrow = { TransactionType: 'EscrowCreate', Amount: '4000000', FinishAfter: ledger.last.closeTime + 10 };
  const finished = send(bob, { ...escrow, Destination: alice.address });
  const returned = send(alice, { ...escrow, Destination: bob.address, CancelAfter: ledger.last.closeTime + 20 });
  // This has to stay unfilled, or there would be nothing to cancel. It bids 10 dollars for 90
  // units, about 0.11 each, while the cheapest offer of the maker asks 0.512.
  const offer = send(alice, { TransactionType: 'OfferCreate', TakerGets: dollars('10'), TakerPays: '90000000' });
  const channel = { TransactionType: 'PaymentChannelCreate', Destination: shop.address, Amount: '2000000' };
  const { publicKey: PublicKey } = keyOf(alice.seed).keypair;
  const opened = send(alice, { ...channel, SettleDelay: 60, PublicKey });
  // Half an hour passes both 10 and 20 seconds. Without this step it would be too early to finish
  // or cancel the escrows.
  ledger.close(ledger.last.closeTime + 1800);

  // `Owner` is the account that made the escrow, not the one that is paid, and must match the
  // number in `OfferSequence`.
  send(alice, { TransactionType: 'EscrowFinish', Owner: bob.address, OfferSequence: finished });
  send(bob, { TransactionType: 'EscrowCancel', Owner: alice.address, OfferSequence: returned });
  send(alice, { TransactionType: 'OfferCancel', OfferSequence: offer });
  send(alice, { TransactionType: 'SetRegularKey', RegularKey: mint.address });
  // Without the field `RegularKey`, the transaction removes the key that was set just before.
  send(alice, { TransactionType: 'SetRegularKey' });
  const SignerEntries = [{ SignerEntry: { Account: bob.address, SignerWeight: 1 } }];
  send(alice, { TransactionType: 'SignerListSet', SignerQuorum: 1, SignerEntries });
  // A quorum of 0 without entries deletes the list.
  send(alice, { TransactionType: 'SignerListSet', SignerQuorum: 0 });
  send(alice, { TransactionType: 'AccountSet', Domain: textHex('alice.example') });

  const Channel = channelKey(alice.address, shop.address, opened);
  send(alice, { TransactionType: 'PaymentChannelFund', Channel, Amount: '1000000' });
  // `Balance` is the total paid out so far, not an addition. The channel holds 2 + 1 = 3 units by
  // now, so 1.5 is covered.
  send(alice, { TransactionType: 'PaymentChannelClaim', Channel, Balance: '1500000' });
  // The receiver can close a channel at once, whereas alice would have to wait for the settle
  // delay. The unclaimed 1.5 units go back to her.
  send(shop, { TransactionType: 'PaymentChannelClaim', Channel, Flags: closesChannel });

  // This relies on the empty ledgers that are closed after the accounts are opened; a younger
  // account can't be deleted.
  send(departed, { TransactionType: 'AccountDelete', Destination: alice.address });
  const payment = { TransactionType: 'Payment', Destination: full.address, Amount: dollars('5') };
  // The trust line of this account has a limit of 10 dollars and already holds 10, so not even a
  // part of the 5 fits.
  send(alice, payment, 'tecPATH_DRY');
}

const [sells, transferable] = [1, 8];

export function tradeNFTokens({ send, ledger, now }: Seeder): void {
  const mintToken = (owner: typeof alice, index: number, name: string) => {
    const URI = textHex(`https://art.example/${name}`);
    // In units of a thousandth of a percent: the token with index 2 gets 2000, which is 2 percent.
    const TransferFee = 1000 * index;
    send(owner, { TransactionType: 'NFTokenMint', NFTokenTaxon: index, Flags: transferable, URI, TransferFee });
  };
  mintToken(alice, 0, 'harbour-at-dawn');
  mintToken(alice, 1, 'first-snow');
  mintToken(bob, 2, 'the-old-mill');
  mintToken(bob, 3, 'low-tide');
  ledger.close(ledger.last.closeTime + 600);
  // Reads a single page, which is enough for the two tokens that each owner has here. The order is
  // that of the page, so `first` needn't be the token minted first.
  const idsOf = ({ address }: { address: string }) => {
    const page = ledger.entries.get(nftPageKey(address));
    return page?.LedgerEntryType === 'NFTokenPage' ? page.NFTokens.map(({ NFToken }) => NFToken.NFTokenID) : [];
  };
  const [first = '', second = ''] = idsOf(alice);
  const [third = '', fourth = ''] = idsOf(bob);

  const sale = { TransactionType: 'NFTokenCreateOffer', Flags: sells };
  send(alice, { ...sale, NFTokenID: first, Amount: '25000000' });
  // An offer to buy lacks the flag for selling and has to name the owner of the token.
  send(bob, { TransactionType: 'NFTokenCreateOffer', NFTokenID: second, Owner: alice.address, Amount: '10000000' });
  const gift = { ...sale, NFTokenID: third, Amount: '5000000', Destination: alice.address };
  send(bob, { ...gift, Expiration: now + 30 * day });
  const sold = send(bob, { ...sale, NFTokenID: fourth, Amount: '3000000' });
  send(alice, { TransactionType: 'NFTokenAcceptOffer', NFTokenSellOffer: nftOfferKey(bob.address, sold) });

  // Alice can only offer this token because she has just bought it from bob. The later steps
  // depend on that order, too.
  const withdrawn = nftOfferKey(alice.address, send(alice, { ...sale, NFTokenID: fourth, Amount: '9000000' }));
  send(alice, { TransactionType: 'NFTokenCancelOffer', NFTokenOffers: [withdrawn] });
  send(alice, { TransactionType: 'NFTokenBurn', NFTokenID: fourth });
  mintToken(alice, 4, 'blue-hour');
  mintToken(alice, 5, 'late-summer');
}

export function tradeURITokens({ send }: Seeder): void {
  const mintToken = (owner: typeof alice, name: string) => {
    const URI = textHex(`https://art.example/${name}`);
    send(owner, { TransactionType: 'URITokenMint', URI });
    // The key depends on the first owner and the URI, not on a sequence number. It therefore still
    // finds the token after a sale, and one owner can't mint the same name twice.
    return uriTokenKey(owner.address, URI);
  };
  mintToken(alice, 'harbour-at-dawn');
  const offered = mintToken(alice, 'first-snow');
  const forAlice = mintToken(bob, 'the-old-mill');
  const sold = mintToken(bob, 'low-tide');
  const sale = { TransactionType: 'URITokenCreateSellOffer' };
  send(alice, { ...sale, URITokenID: offered, Amount: '25000000' });
  send(bob, { ...sale, URITokenID: forAlice, Amount: '5000000', Destination: alice.address });
  send(bob, { ...sale, URITokenID: sold, Amount: '3000000' });
  send(alice, { TransactionType: 'URITokenBuy', URITokenID: sold, Amount: '3000000' });
  send(alice, { ...sale, URITokenID: sold, Amount: '9000000' });
  send(alice, { TransactionType: 'URITokenCancelSellOffer', URITokenID: sold });
  send(alice, { TransactionType: 'URITokenBurn', URITokenID: sold });
  send(bob, { TransactionType: 'Invoke', Destination: alice.address });
  const payment = { TransactionType: 'Payment', Destination: guard.address, Amount: '1000000' };
  send(alice, payment, 'tecHOOK_REJECTED');
}
