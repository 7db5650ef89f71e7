/**
 * Shows the secret numbers one row at a time, so that people can write them down.
 */
import { useState } from 'react';
import { AccessibilityInfo } from 'react-native';
import { Localize } from '#/base/localize';
import { rowLetters } from '#/screens/account/steps/row-letter';
import { StepFrame } from '#/screens/account/steps/step-frame';
import { SecretNumberInput } from '#/screens/components/secret-number-input/secret-number-input';
import { LoadingIndicator } from '#/ui/kit';
import { useGenerate } from './use-generate';

const questionOf = (row: number) => Localize.t('account.secretNumbersOfRow', { row: rowLetters[row] });

export function ViewPrivateKeyStep() {
  const { secretNumbers, goNext, goBack } = useGenerate();
  const [row, setRow] = useState(0);
  const isLast = row === rowLetters.length - 1;

  // Announces only the letter of the row. A screen reader must not say secret digits until people ask for them.
  const show = (other: number) => {
    setRow(other);
    AccessibilityInfo.announceForAccessibility(questionOf(other));
  };
  const back = row > 0 && { label: Localize.t('global.previous'), onPress: () => show(row - 1) };
  const next = isLast
    ? { icon: undefined, label: Localize.t('global.done'), onPress: () => goNext('ConfirmSeed') }
    : { secondary: true, onPress: () => show(row + 1) };
  return (
    <StepFrame
      back={back || { onPress: goBack }}
      isFixed
      explanation={Localize.t('account.pleaseWriteDownAllNumbers')}
      name="view-private"
      next={{ ...next, isDisabled: !secretNumbers }}
      question={questionOf(row)}
    >
      {secretNumbers ? (
        <SecretNumberInput currentRow={row} readonly secretNumbers={secretNumbers} />
      ) : (
        <LoadingIndicator size="large" />
      )}
    </StepFrame>
  );
}
