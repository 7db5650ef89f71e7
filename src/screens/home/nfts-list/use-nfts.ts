/**
 * The NFTs of an account: the ledger tells which there are, the backend what they are called and look like.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { Toast } from '#/app/dialogs';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { textOf } from '#/base/unknown';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { afterInteractions } from '#/platform/interactions';
import type { Message } from '#/platform/ledger-client';
import { AccountService } from '#/services/account-service';
import { BackendService } from '#/services/backend-service';

export interface NFT {
  /** The id of an NFToken, or the ledger index of a URI token. */
  token: string;
  /** Absent until the backend has answered, and "" when it knows none. */
  name?: string;
  issuer?: string;
  image?: string;
}

const logger = LoggerService.createLogger('NFTsList');

const idOf = ({ NFTokenID, index }: Message) => textOf(NFTokenID) ?? textOf(index) ?? '';

const isAboutNFTs = ({ TransactionType }: Message) => /^(NF|URI)Token/.test(textOf(TransactionType) ?? '');

export function useNFTs(address: string) {
  const [nfts, setNFTs] = useState<NFT[]>([]);
  const [status, setStatus] = useState<'loading' | 'refreshing' | 'complete' | 'failed'>('loading');
  /** Answers to an older question are dropped. */
  const latest = useRef(0);
  const hasFailed = useRef(false);

  const fetchAccountNFTs = useCallback(
    async (isRefresh = false) => {
      latest.current += 1;
      const question = latest.current;
      const isLatest = () => question === latest.current;
      setStatus(isRefresh ? 'refreshing' : 'loading');

      const entries = await LedgerService.getAccountNFTs(address).catch((failure) => {
        logger.warn('getAccountNFTs', failure);
      });
      if (!isLatest()) return;
      setStatus(entries ? 'complete' : 'failed');
      hasFailed.current = !entries;
      if (!entries) {
        Toast(Localize.t('account.unableToFetchAccountNFTokens'));
        return;
      }
      const tokens = entries.map(idOf);
      // What has a name already keeps it meanwhile.
      setNFTs((known) => tokens.map((token) => known.find((nft) => nft.token === token) ?? { token }));
      if (tokens.length === 0) return;

      const details = await BackendService.getNFTDetails(address, tokens).catch((failure) => {
        logger.warn('getNFTDetails', failure);
      });
      if (!details || !isLatest()) return;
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
    const onTransactionReceived = (transaction: Message, touched: string[]) => {
      if (touched.includes(address) && isAboutNFTs(transaction)) fetchAccountNFTs();
    };
    const onGap = () => void fetchAccountNFTs();
    // What nobody answered while there was no node.
    const onConnect = () => void (hasFailed.current && fetchAccountNFTs());
    AccountService.on('transaction', onTransactionReceived);
    AccountService.on('gap', onGap);
    NetworkService.on('connect', onConnect);
    return () => {
      start.cancel();
      latest.current += 1;
      AccountService.off('transaction', onTransactionReceived);
      AccountService.off('gap', onGap);
      NetworkService.off('connect', onConnect);
    };
  }, [address, fetchAccountNFTs]);

  return { nfts, status, fetchAccountNFTs };
}
