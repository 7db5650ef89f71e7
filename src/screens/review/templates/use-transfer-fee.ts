/**
 * Loads the fee that the issuer of a token takes from each transfer.
 */
import { useEffect, useState } from 'react';
import { Localize } from '#/base/localize';
import { LedgerService } from '#/ledger/network/ledger-service';
import { growingPause } from '#/platform/growing-pause';
import { afterInteractions } from '#/platform/interactions';
import { type TemplateRow, text } from './rows';

/** Milliseconds without an answer after which people read that the node can't tell. */
const PATIENCE = 20_000;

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
      // An answer after this time still counts.
      const late = setTimeout(() => isWanted && setFound({ issuer }), PATIENCE);
      const answer = LedgerService.getAccountTransferRate(issuer);
      const percent = await answer.then(
        (rate = 0) => rate,
        () => undefined,
      );
      clearTimeout(late);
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
