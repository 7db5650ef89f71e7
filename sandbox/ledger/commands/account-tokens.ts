/**
 * Lists the tokens that an account holds and those that it has issued.
 */
import { isValidClassicAddress } from '#/ledger/codec/address';
import { decimal, tokenText } from '../amounts';
import { CommandError } from '../command-error';
import { nftPageKey } from '../keys';
import { readNFTokenID } from '../nftokens';
import { entriesOf } from '../owned-entries';
import { TrustLine } from '../trust-line';
import { type State, View } from '../view';
import { accountIn, type Command, ledgerOf, page, stateOf } from './command';

function linesOf(state: State, address: string): { currency: string; line: TrustLine }[] {
  const view = new View(state);
  return entriesOf(state, address).flatMap((entry) => {
    if (entry.LedgerEntryType !== 'RippleState') return [];
    const { currency, issuer } = entry.LowLimit;
    const peer = issuer === address ? entry.HighLimit.issuer : issuer;
    const line = TrustLine.find(view, address, peer, currency);
    return line ? [{ currency, line }] : [];
  });
}

export const accountLines: Command = (call) => {
  const { Account } = accountIn(call);
  const { items, marker } = page(call, linesOf(stateOf(call), Account));
  const lines = items.map(({ currency, line }) => ({
    account: line.peer,
    balance: tokenText(line.balance),
    currency,
    limit: tokenText(line.limit),
    limit_peer: tokenText(line.fromPeer.limit),
    quality_in: 0,
    quality_out: 0,
    ...(line.has('noRipple') && { no_ripple: true }),
    ...(line.fromPeer.has('noRipple') && { no_ripple_peer: true }),
    ...(line.has('freeze') && { freeze: true }),
    ...(line.fromPeer.has('freeze') && { freeze_peer: true }),
  }));
  return { account: Account, lines, marker, ...ledgerOf(call) };
};

/**
 * Adds up what an issuer owes for each token. The balances of the wallets in `hotwallet`, and what others owe to the
 * issuer, are listed by account.
 */
export const gatewayBalances: Command = (call) => {
  const { Account } = accountIn(call);
  const hotWallets = new Set([call.request.hotwallet ?? []].flat().filter(isValidClassicAddress));
  const lines = linesOf(stateOf(call), Account);
  const holders = new Set(lines.filter(({ line }) => line.balance.lt(0)).map(({ line }) => line.peer));
  if ([...hotWallets].some((wallet) => !holders.has(wallet))) throw new CommandError('invalidHotWallet');
  const obligations: Record<string, string> = {};
  const balances: Record<string, object[]> = {};
  const assets: Record<string, object[]> = {};
  for (const { currency, line } of lines) {
    if (line.balance.isZero()) continue;
    const told = { currency, value: tokenText(line.balance.abs()) };
    if (line.balance.gt(0)) assets[line.peer] = [...(assets[line.peer] ?? []), told];
    else if (hotWallets.has(line.peer)) balances[line.peer] = [...(balances[line.peer] ?? []), told];
    else obligations[currency] = tokenText(decimal(obligations[currency] ?? 0).minus(line.balance));
  }
  return {
    account: Account,
    ...(Object.keys(assets).length > 0 && { assets }),
    ...(Object.keys(balances).length > 0 && { balances }),
    ...(Object.keys(obligations).length > 0 && { obligations }),
    ...ledgerOf(call),
  };
};

export const accountNFTs: Command = (call) => {
  const { Account } = accountIn(call);
  const found = stateOf(call).get(nftPageKey(Account));
  const tokens = found?.LedgerEntryType === 'NFTokenPage' ? found.NFTokens : [];
  const { items, marker } = page(call, tokens);
  const account_nfts = items.map(({ NFToken }) => {
    const { Flags, Issuer, Taxon, Sequence, TransferFee } = readNFTokenID(NFToken.NFTokenID);
    return {
      Flags,
      Issuer,
      ...NFToken,
      NFTokenTaxon: Taxon,
      ...(TransferFee > 0 && { TransferFee }),
      nft_serial: Sequence,
    };
  });
  return { account: Account, account_nfts, marker, ...ledgerOf(call) };
};
