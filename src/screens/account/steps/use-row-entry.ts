/**
 * Takes the eight rows of an account's secret numbers, one after the other.
 */
import { useEffect, useRef, useState } from 'react';
import { Prompt, VibrateHapticFeedback } from '#/app/dialogs';
import { Localize } from '#/base/localize';
import type { SecretNumberInput } from '#/screens/components/secret-number-input/secret-number-input';
import { rowLetters } from './row-letter';

/** Milliseconds for which people see that their row is complete. */
const pause = 150;

interface RowEntry {
  isRight: (row: number, digits: string) => boolean;
  /** Gets each correct row. It calls `askFor` with the next row, or with the same one again. */
  onRow: (row: number, digits: string) => void;
}

export function useRowEntry({ isRight, onRow }: RowEntry) {
  const pad = useRef<SecretNumberInput>(null);
  const [row, setRow] = useState(0);
  /** The digits of a correct row while people still see it. */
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
    /** Takes the first digit of the next row when people type it while the row before is still visible. */
    beginNextRow(digit: string): void {
      accept();
      if (row < rowLetters.length - 1) pad.current?.clearPin(digit);
    },
    validateRow(digits: string): boolean {
      // After the last row there is nothing to compare the digits with.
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
