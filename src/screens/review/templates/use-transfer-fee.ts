/**
 * Loads the fee that the issuer of a token takes from each transfer.
 */
import { useEffect, useState } from 'react';
import { Localize } from '#/base/localize';
import { needed } from '#/base/within';
import { LedgerService } from '#/ledger/network/ledger-service';
import { growingPause } from '#/platform/growing-pause';
import { afterInteractions } from '#/platform/interactions';
import { type TemplateRow, text } from './rows';

interface TransferRate {
  isKnown: boolean;
  /** `undefined` if the node hasn't answered. It is asked again. */
  percent?: number;
}

/** Returns `undefined` without an issuer, and if the fee can't be found. 0% would be a wrong promise. */
export function useTransferFee(issuer: string | undefined): TemplateRow | undefined {
  return transferFeeRow(issuer, useTransferRate(issuer));
}

export function transferFeeRow(
  issuer: string | undefined,
  { isKnown, percent }: TransferRate,
): TemplateRow | undefined {
  if (!issuer) return undefined;
  if (!isKnown) return text('global.issuerFee', `${Localize.t('global.loading')}...`);
  return text('global.issuerFee', percent === undefined ? undefined : `${Localize.formatNumber(percent)}%`);
}

export function useTransferRate(issuer: string | undefined): TransferRate {
  const [found, setFound] = useState<{ issuer?: string; percent?: number }>({});

  useEffect(() => {
    if (!issuer) return;
    let isWanted = true;
    let next: ReturnType<typeof setTimeout> | undefined;
    const ask = async (attempt: number) => {
      const answer = LedgerService.getAccountTransferRate(issuer);
      // A late answer still counts.
      needed(answer).catch(() => isWanted && setFound({ issuer }));
      const percent = await answer.then(
        (rate = 0) => rate,
        () => undefined,
      );
      if (!isWanted) return;
      setFound({ issuer, percent });
      if (percent === undefined) next = setTimeout(() => ask(attempt + 1), growingPause(attempt));
    };
    const opening = afterInteractions(() => void ask(1));
    return () => {
      isWanted = false;
      opening.cancel();
      clearTimeout(next);
    };
  }, [issuer]);

  return found.issuer === issuer ? { isKnown: true, percent: found.percent } : { isKnown: false };
}
