/**
 * Takes the eight rows of an account's secret numbers, one after the other.
 */
import { useEffect, useRef, useState } from 'react';
import { Prompt, VibrateHapticFeedback } from '#/app/dialogs';
import { Localize } from '#/base/localize';
import type { SecretNumberInput } from '#/screens/components/secret-number-input/secret-number-input';
import { rowLetters } from './row-letter';

/** Milliseconds in which people see that their row is complete. */
const pause = 150;

interface RowEntry {
  isRight: (row: number, digits: string) => boolean;
  /** The owner asks for the next row, or for the same one again. */
  onRow: (row: number, digits: string) => void;
}

export function useRowEntry({ isRight, onRow }: RowEntry) {
  const pad = useRef<SecretNumberInput>(null);
  const [row, setRow] = useState(0);
  /** The digits of a right row, for as long as people see it. */
  const complete = useRef<string>(undefined);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  const refuse = () => {
    VibrateHapticFeedback('notificationError');
    const texts = [
      Localize.t('account.invalidSecretNumber'),
      Localize.t('account.confirmNumbersOfRow', { row: rowLetters[row] }),
    ];
    const again = { text: 'OK', onPress: () => pad.current?.clearPin() };
    Prompt('Invalid', texts.join('\n\n'), [again]);
  };
  const accept = () => {
    const digits = complete.current;
    clearTimeout(timer.current);
    complete.current = undefined;
    pad.current?.clearPin();
    if (digits !== undefined) onRow(row, digits);
  };
  return {
    pad,
    row,
    askFor(next: number): void {
      clearTimeout(timer.current);
      complete.current = undefined;
      pad.current?.clearPin();
      setRow(next);
    },
    /** The digit that it begins with has been typed while the row before was still to be seen. */
    beginNextRow(digit: string): void {
      accept();
      if (row < rowLetters.length - 1) pad.current?.clearPin(digit);
    },
    validateRow(digits: string): boolean {
      // There is nothing to compare them with once all rows are done.
      if (row >= rowLetters.length) return false;
      const isAccepted = isRight(row, digits);
      if (isAccepted) {
        complete.current = digits;
        timer.current = setTimeout(accept, pause);
      } else refuse();
      return isAccepted;
    },
  };
}
