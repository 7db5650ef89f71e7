/**
 * The NFTs of an account. The ledger tells which ones there are, and the backend tells their names and pictures.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { Toast } from '#/app/dialogs';
import { listen } from '#/base/listen';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { textOf } from '#/base/unknown';
import { needed } from '#/base/within';
import type { Meta } from '#/ledger/model/metadata';
import { NetworkService } from '#/ledger/network/network-service';
import { afterInteractions } from '#/platform/interactions';
import type { Message } from '#/platform/ledger-client';
import { AccountService } from '#/services/account-service';
import { BackendPresence } from '#/services/backend-presence';
import { BackendService } from '#/services/backend-service';
import { loadHeldNFTs } from '#/services/held-nfts';

export interface NFT {
  /** The id of an NFToken, or the ledger index of a URI token. */
  token: string;
  /** `undefined` until the backend has answered, and "" when it doesn't know a name. */
  name?: string;
  issuer?: string;
  image?: string;
}

const logger = LoggerService.createLogger('NFTsList');

const idOf = ({ NFTokenID, index }: Message) => textOf(NFTokenID) ?? textOf(index) ?? '';

export function useNFTs(address: string) {
  const [nfts, setNFTs] = useState<NFT[]>([]);
  const [status, setStatus] = useState<'loading' | 'refreshing' | 'complete' | 'failed'>('loading');
  /** The number of the latest request. Answers to earlier requests are ignored. */
  const latest = useRef(0);
  const hasFailed = useRef(false);

  const fetchAccountNFTs = useCallback(
    async (isRefresh = false) => {
      latest.current += 1;
      const question = latest.current;
      const isLatest = () => question === latest.current;
      setStatus(isRefresh ? 'refreshing' : 'loading');

      const answer = loadHeldNFTs(address);
      // A late answer is still shown.
      needed(answer).catch(() => isLatest() && setStatus('failed'));
      const entries = await answer.catch((failure) => {
        logger.warn('loadHeldNFTs', failure);
      });
      if (!isLatest()) return;
      setStatus(entries ? 'complete' : 'failed');
      hasFailed.current = !entries;
      if (!entries) {
        Toast(Localize.t('account.unableToFetchAccountNFTokens'));
        return;
      }
      const tokens = entries.map(idOf);
      // NFTs that already have a name keep it until the backend answers.
      setNFTs((known) => tokens.map((token) => known.find((nft) => nft.token === token) ?? { token }));
      if (tokens.length === 0) return;

      const details = await BackendService.getNFTDetails(address, tokens).catch((failure) => {
        logger.warn('getNFTDetails', failure);
      });
      if (!isLatest()) return;
      hasFailed.current = !details;
      if (!details) return;
      setNFTs(
        tokens.map((token) => {
          const { name = '', issuer = '', image = '' } = details.tokenData[token] ?? {};
          return { token, name, issuer, image };
        }),
      );
    },
    [address],
  );

  useEffect(() => {
    const start = afterInteractions(() => void fetchAccountNFTs());
    const onTransactionReceived = (_: unknown, touched: string[], changes: Meta) => {
      if (touched.includes(address) && changes.hasTouchedNFTs()) fetchAccountNFTs();
    };
    const onGap = () => void fetchAccountNFTs();
    // Repeats a failed request as soon as there is a node or the backend again.
    const onReturn = () => void (hasFailed.current && fetchAccountNFTs());
    const stops = [
      listen(AccountService, 'transaction', onTransactionReceived),
      listen(AccountService, 'gap', onGap),
      listen(NetworkService, 'connect', onReturn),
      listen(BackendPresence, 'back', onReturn),
    ];
    return () => {
      start.cancel();
      latest.current += 1;
      for (const stop of stops) stop();
    };
  }, [address, fetchAccountNFTs]);

  return { nfts, status, fetchAccountNFTs };
}
