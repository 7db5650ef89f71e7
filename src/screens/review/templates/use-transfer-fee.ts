/**
 * What the issuer of a token takes of each transfer.
 */
import { useEffect, useState } from 'react';
import { Localize } from '#/base/localize';
import { LedgerService } from '#/ledger/network/ledger-service';
import { afterInteractions } from '#/platform/interactions';
import { type Row, text } from './rows';

/** Nothing without an issuer, and when nobody knows: 0% would be a promise. */
export function useTransferFee(issuer: string | undefined): Row | undefined {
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

  if (!issuer) return undefined;
  if (found.issuer !== issuer) return text('global.issuerFee', `${Localize.t('global.loading')}...`);
  return text('global.issuerFee', found.percent === undefined ? undefined : `${Localize.formatNumber(found.percent)}%`);
}
