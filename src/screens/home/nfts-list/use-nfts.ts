/**
 * The NFTs of an account. The ledger tells which ones there are, and the backend tells their names and pictures.
 */
import { useEffect, useEffectEvent } from 'react';
import { Toast } from '#/app/dialogs';
import { listen } from '#/base/listen';
import { Localize } from '#/base/localize';
import { textOf } from '#/base/unknown';
import type { Meta } from '#/ledger/model/metadata';
import type { Message } from '#/platform/ledger-client';
import { useAnswer } from '#/screens/components/use-answer';
import { AccountService } from '#/services/account-service';
import { BackendService } from '#/services/backend-service';
import { findHeldNFTs, loadHeldNFTs } from '#/services/held-nfts';

export interface NFT {
  /** The id of an NFToken, or the ledger index of a URI token. */
  token: string;
  /** `undefined` until the backend has answered, and "" when it doesn't know a name. */
  name?: string;
  issuer?: string;
  image?: string;
}

const idOf = ({ NFTokenID, index }: Message) => textOf(NFTokenID) ?? textOf(index) ?? '';

async function loadDetails(address: string): Promise<Map<string, NFT>> {
  const tokens = (await findHeldNFTs(address)).map(idOf);
  const { tokenData } = await BackendService.getNFTDetails(address, tokens);
  return new Map(tokens.map((token) => [token, { ...tokenData[token], token, name: tokenData[token]?.name ?? '' }]));
}

export function useNFTs(address: string) {
  const held = useAnswer(address, loadHeldNFTs);
  const details = useAnswer(address, loadDetails);
  const nfts = held.answer?.map(idOf).map((token): NFT => details.answer?.get(token) ?? { token }) ?? [];

  const load = () => {
    const loading = held.load();
    void details.load();
    return loading;
  };
  const onTransaction = useEffectEvent((_: unknown, touched: string[], changes: Meta) => {
    if (touched.includes(address) && changes.hasTouchedNFTs()) void load();
  });
  const onGap = useEffectEvent(() => void load());
  useEffect(() => {
    const stops = [listen(AccountService, 'transaction', onTransaction), listen(AccountService, 'gap', onGap)];
    return () => stops.forEach((stop) => void stop());
  }, []);

  const hasFailed = held.state === 'failed';
  useEffect(() => {
    if (hasFailed) Toast(Localize.t('account.unableToFetchAccountNFTokens'));
  }, [hasFailed]);

  return { nfts, state: held.state, load };
}
