/**
 * Asks for the secret numbers, row by row. After the last row the wizard goes on by itself.
 */

import { useRef } from 'react';
import { Text, View } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { AppStyles } from '#/app/theme';
import { describeFailure } from '#/base/failure';
import { Localize } from '#/base/localize';
import { RowLetter, rowLetters } from '#/screens/account/steps/row-letter';
import { StepFrame } from '#/screens/account/steps/step-frame';
import { styles } from '#/screens/account/steps/styles';
import { useRowEntry } from '#/screens/account/steps/use-row-entry';
import { SecretNumberInput } from '#/screens/components/secret-number-input/secret-number-input';
import { accountOfRows, isSecretRow } from './secret-forms';
import { useImport } from './use-import';

export function EnterSecretNumbers() {
  const { importOfflineSecretNumber: isOffline, setImportedAccount, goNext } = useImport();
  const rows = useRef<string[]>([]);

  const finish = () => {
    const typed = rows.current;
    // If these rows are refused, they must not stay: mixed with rows that are typed later, they would give an account
    // whose numbers nobody has on paper.
    rows.current = [];
    askFor(0);
    try {
      setImportedAccount(accountOfRows(typed, isOffline));
    } catch (refusal) {
      Prompt(Localize.t('global.error'), describeFailure(refusal));
      return;
    }
    goNext('ConfirmPublicKey');
  };
  const { pad, row, askFor, beginNextRow, validateRow } = useRowEntry({
    isRight: (position, digits) => isSecretRow(position, digits, isOffline),
    onRow(position, digits) {
      rows.current[position] = digits;
      if (position < rowLetters.length - 1) askFor(position + 1);
      else finish();
    },
  });
  const question = Localize.t('account.pleaseEnterYourSecretNumber');
  return (
    <StepFrame isFixed name="enter-secret-numbers" next={{ isDisabled: true }}>
      <View style={styles.rowQuestion}>
        <Text accessibilityRole="header" style={AppStyles.pbold}>
          {question}
        </Text>
        <RowLetter row={row} />
      </View>
      <SecretNumberInput
        checksum={!isOffline}
        onNextRow={beginNextRow}
        question={`${question} ${rowLetters[row] ?? ''}`}
        ref={pad}
        validateRow={validateRow}
      />
    </StepFrame>
  );
}
