/*
 * Mints, changes and burns tokens, with the token's id as the record of what was agreed at
 * minting. The mint packs the issuer, a running number, flags, fee and taxon into the id. The
 * other two transactions read issuer and flags back out of it to decide who may act. The issuer's
 * account entry holds the counters behind the running number.
 */
import { EncodeNFTokenID } from '#/ledger/model/identifiers';
import { findAccount } from '../accounts';
import { has } from '../flags';
import { addNFToken, findNFToken, nftFlags, readNFTokenID, removeNFToken } from '../nftokens';
import { demand, refuse } from '../results';
import { offerNFToken } from './nftoken-offers';
import { transactionType } from './transaction-type';

const highestFee = 50_000;
/** The flags that become part of the token's id. */
const flagsInID = 0xffff;

export const nftokenMint = transactionType({
  asset: 'XRP',
  required: ['NFTokenTaxon'],
  optional: ['Amount', 'Destination', 'Expiration', 'Issuer', 'TransferFee', 'URI'],
  apply(context) {
    const { tx, flags, view, outcome } = context;
    const { Account, Issuer = Account, TransferFee = 0, NFTokenTaxon, URI, Amount } = tx;
    demand(TransferFee <= highestFee, 'temBAD_NFTOKEN_TRANSFER_FEE');
    // A fee above 0 needs a transferable token; a fee of 0 or none passes without that flag.
    demand(!TransferFee || has(flags, nftFlags.transferable), 'temMALFORMED');
    demand(Amount !== undefined || !(tx.Destination || tx.Expiration), 'temMALFORMED');
    const issuer = findAccount(view, Issuer) ?? refuse('tecNO_ISSUER');
    demand(Issuer === Account || issuer.NFTokenMinter === Account, 'tecNO_PERMISSION');

    // Fixed at the first mint, so numbers run on from there: with 500 as the start, the tokens get
    // 500, 501, 502. Burning leaves both counters alone, so a number isn't given out twice.
    issuer.FirstNFTokenSequence ??= issuer.Sequence;
    const number = issuer.FirstNFTokenSequence + (issuer.MintedNFTokens ?? 0);
    issuer.MintedNFTokens = (issuer.MintedNFTokens ?? 0) + 1;
    const NFTokenID = EncodeNFTokenID(Issuer, number, flags & flagsInID, TransferFee, NFTokenTaxon);
    addNFToken(view, Account, { NFTokenID, URI });
    outcome.identifiers = { nftoken_id: NFTokenID };
    if (Amount !== undefined) {
      outcome.identifiers.offer_id = offerNFToken(context, { NFTokenID, Amount, isSale: true });
    }
  },
});

/** Changes the address of the token's content, if its issuer allowed that when making it. */
export const nftokenModify = transactionType({
  asset: 'XRP',
  required: ['NFTokenID'],
  optional: ['Owner', 'URI'],
  apply({ tx, view }) {
    const { Account, NFTokenID, Owner = Account, URI } = tx;
    const token = findNFToken(view, Owner, NFTokenID) ?? refuse('tecNO_ENTRY');
    const { Issuer, Flags } = readNFTokenID(NFTokenID);
    const isIssuer = [Issuer, findAccount(view, Issuer)?.NFTokenMinter].includes(Account);
    demand(isIssuer && has(Flags, nftFlags.mutable), 'tecNO_PERMISSION');
    // Without a `URI` in the transaction, the token loses its address.
    token.URI = URI;
  },
});

export const nftokenBurn = transactionType({
  asset: 'XRP',
  required: ['NFTokenID'],
  optional: ['Owner'],
  apply({ tx, view }) {
    const { Account, NFTokenID, Owner = Account } = tx;
    demand(findNFToken(view, Owner, NFTokenID), 'tecNO_ENTRY');
    const { Issuer, Flags } = readNFTokenID(NFTokenID);
    // The owner needs no flag. The issuer's appointed minter isn't accepted here, unlike in
    // `nftokenModify`.
    demand(Owner === Account || (Issuer === Account && has(Flags, nftFlags.burnable)), 'tecNO_PERMISSION');
    removeNFToken(view, Owner, NFTokenID);
    const issuer = findAccount(view, Issuer);
    if (issuer) issuer.BurnedNFTokens = (issuer.BurnedNFTokens ?? 0) + 1;
  },
});
