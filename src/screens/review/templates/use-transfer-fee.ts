/**
 * What the issuer of a token takes of each transfer.
 */
import { useEffect, useState } from 'react';
import { Localize } from '#/base/localize';
import { LedgerService } from '#/ledger/network/ledger-service';
import { afterInteractions } from '#/platform/interactions';
import { type Row, text } from './rows';

interface TransferRate {
  isKnown: boolean;
  /** Missing when nobody can tell. */
  percent?: number;
}

/** Nothing without an issuer, and when nobody knows: 0% would be a promise. */
export function useTransferFee(issuer: string | undefined): Row | undefined {
  return transferFeeRow(issuer, useTransferRate(issuer));
}

export function transferFeeRow(issuer: string | undefined, { isKnown, percent }: TransferRate): Row | undefined {
  if (!issuer) return undefined;
  if (!isKnown) return text('global.issuerFee', `${Localize.t('global.loading')}...`);
  return text('global.issuerFee', percent === undefined ? undefined : `${Localize.formatNumber(percent)}%`);
}

export function useTransferRate(issuer: string | undefined): TransferRate {
  const [found, setFound] = useState<{ issuer?: string; percent?: number }>({});

  useEffect(() => {
    if (!issuer) return;
    let isWanted = true;
    const tell = (percent?: number) => isWanted && setFound({ issuer, percent });
    const opening = afterInteractions(() => {
      LedgerService.getAccountTransferRate(issuer).then(
        (percent = 0) => tell(percent),
        () => tell(),
      );
    });
    return () => {
      isWanted = false;
      opening.cancel();
    };
  }, [issuer]);

  return found.issuer === issuer ? { isKnown: true, percent: found.percent } : { isKnown: false };
}
