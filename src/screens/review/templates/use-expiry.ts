/**
 * Sets the last ledger that accepts the transaction. A request may have one that is too early, or only a number of
 * ledgers. It is set during the review, so that people read exactly what they sign.
 */
import { useLayoutEffect } from 'react';
import { CARD_LEDGERS, FIRST_LEDGER } from '#/ledger/model/sign';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { PASSCODE_LEDGERS } from '#/screens/review/ledger-date';
import { mayNeedCard } from '#/services/signing/signers';
import type { TemplateProps } from './template-props';

export function useExpiry({ transaction, payload, source, forceRender }: TemplateProps): void {
  const isFixed = payload.isMultiSign() || transaction.InstanceType === 'PseudoTransaction';
  const needsCard = mayNeedCard(source);

  // biome-ignore lint/correctness/useExhaustiveDependencies: `payload` and `forceRender` never change.
  useLayoutEffect(() => {
    if (isFixed) return;
    const least = needsCard ? CARD_LEDGERS : transaction.DefaultLastLedgerOffset;
    const requested = Number(payload.payload.request_json.LastLedgerSequence);
    const hasOwnOffset = requested >= least && requested < FIRST_LEDGER;
    const offset = hasOwnOffset ? requested : least + 2 * PASSCODE_LEDGERS;
    const settle = () => {
      const { LastLedger } = LedgerService.getLedgerStatus();
      const { LastLedgerSequence: asked } = transaction;
      if (asked === undefined || LastLedger < FIRST_LEDGER) return;
      const wanted = asked < FIRST_LEDGER ? LastLedger + asked : asked;
      // People have read this ledger already, so it only changes if there isn't enough time left to sign.
      const settled = wanted < LastLedger + least ? LastLedger + offset : wanted;
      if (settled === asked) return;
      transaction.LastLedgerSequence = settled;
      forceRender();
    };
    settle();
    NetworkService.onEvent('ledger', settle);
    return () => NetworkService.offEvent('ledger', settle);
  }, [transaction, isFixed, needsCard]);
}
