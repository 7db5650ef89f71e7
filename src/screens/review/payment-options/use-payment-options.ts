import { useEffect, useState } from 'react';
import { needed } from '#/base/within';
import type { AmountValue } from '#/ledger/model/fields';
import { LedgerPathFinding } from '#/ledger/network/ledger-path-finding';
import { NodeRefusal } from '#/ledger/network/node-refusal';
import { useStandstill } from '#/screens/components/standstill';
import { findLedgerOptions, findLocalOption, type PaymentOption } from './find-payment-options';

/** Milliseconds to wait before the search, because the amount changes with each typed digit. */
const PAUSE = 500;

interface Search {
  /** `undefined` while the options load. */
  options?: PaymentOption[];
  isExpired: boolean;
  /** Set if a search has failed, so that there may be more options. */
  failure?: 'refused' | 'unreachable';
}

export interface PaymentQuestion {
  source: string;
  destination: string;
  amount: AmountValue;
}

/**
 * Finds the options for one question. Each question needs its own component. `onFound` gets the option if there is only
 * one, and `undefined` otherwise.
 */
export function usePaymentOptions(question: PaymentQuestion, onFound: (only?: PaymentOption) => void) {
  const [{ options, isExpired, failure }, setSearch] = useState<Search>({ isExpired: false });
  const [attempt, setAttempt] = useState(0);
  const standstill = useStandstill();

  // biome-ignore lint/correctness/useExhaustiveDependencies: the question stays the same.
  useEffect(() => {
    const { source, destination, amount } = question;
    const finding = new LedgerPathFinding();
    let isWanted = true;
    const lookUp = async () => {
      const ownBalance = findLocalOption(amount, source, destination).then((option) => {
        finding.isPatient = !option;
        return option;
      });
      const [local, others] = await Promise.allSettled([
        needed(ownBalance),
        findLedgerOptions(finding, amount, source, destination),
      ]);
      await standstill.whenOver();
      if (!isWanted) return;
      const found = [local, others].flatMap((search) => (search.status === 'fulfilled' && search.value) || []);
      // Exchanges on the ledger expire. The payer's own balance doesn't.
      if (others.status === 'fulfilled' && others.value.length > 0) finding.once('expire', expire);
      setSearch({ options: found, isExpired: false, failure: failureOf([others, local]) });
      onFound(found.length === 1 ? found[0] : undefined);
    };
    const expire = async () => {
      await standstill.whenOver();
      if (!isWanted) return;
      setSearch({ options: [], isExpired: true });
      onFound();
    };
    const start = setTimeout(lookUp, PAUSE);
    return () => {
      isWanted = false;
      clearTimeout(start);
      finding.removeAllListeners();
      finding.close();
    };
  }, [attempt]);

  const findAgain = () => {
    setSearch({ isExpired: false });
    onFound();
    setAttempt(attempt + 1);
  };
  return { options, isExpired, failure, findAgain };
}

/** A node that refuses the search isn't a connection problem, so people get another message. */
function failureOf(searches: PromiseSettledResult<unknown>[]): Search['failure'] {
  const failures = searches.flatMap((search) => (search.status === 'rejected' ? [search.reason] : []));
  if (failures.length === 0) return undefined;
  return failures.some((reason) => reason instanceof NodeRefusal) ? 'refused' : 'unreachable';
}
