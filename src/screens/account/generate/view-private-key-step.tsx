/**
 * The secret numbers, one row at a time, to be written down.
 */
import { useState } from 'react';
import { Localize } from '#/base/localize';
import { rowLetters } from '#/screens/account/steps/row-letter';
import { StepFrame } from '#/screens/account/steps/step-frame';
import { SecretNumberInput } from '#/screens/components/secret-number-input/secret-number-input';
import { LoadingIndicator } from '#/ui/kit';
import { useGenerate } from './use-generate';

export function ViewPrivateKeyStep() {
  const { secretNumbers, goNext, goBack } = useGenerate();
  const [row, setRow] = useState(0);
  const question = Localize.t('account.secretNumbersOfRow', { row: rowLetters[row] });
  const isLast = row === rowLetters.length - 1;

  const back = row > 0 && { label: Localize.t('global.previous'), onPress: () => setRow(row - 1) };
  const next = isLast
    ? { icon: undefined, label: Localize.t('global.done'), onPress: () => goNext('ConfirmSeed') }
    : { secondary: true, onPress: () => setRow(row + 1) };
  return (
    <StepFrame
      back={back || { onPress: goBack }}
      isFixed
      explanation={Localize.t('account.pleaseWriteDownAllNumbers')}
      name="view-private"
      next={{ ...next, isDisabled: !secretNumbers }}
      question={question}
    >
      {secretNumbers ? (
        <SecretNumberInput currentRow={row} readonly secretNumbers={secretNumbers} />
      ) : (
        <LoadingIndicator size="large" />
      )}
    </StepFrame>
  );
}
