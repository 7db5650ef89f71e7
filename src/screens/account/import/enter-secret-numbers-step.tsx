/**
 * Asks for the secret numbers, row by row. After the last row the wizard goes on by itself. If people come back, they
 * see each row that they have typed, and can keep it or type it again.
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
import { SecretNumberRow } from '#/screens/components/secret-number-input/secret-number-row';
import { accountOfRows, isSecretRow } from './secret-forms';
import { useImport } from './use-import';

export function EnterSecretNumbers() {
  const { importOfflineSecretNumber: isOffline, typed, setImportedAccount, goNext } = useImport();
  const rows = useRef(typed.rows ?? []);

  const finish = () => {
    // If these rows are refused, people see all of them again. With another last row only, they would get an account
    // whose numbers nobody has on paper.
    askFor(0);
    try {
      setImportedAccount(accountOfRows(rows.current, isOffline), { rows: rows.current });
    } catch (refusal) {
      Prompt(Localize.t('global.error'), describeFailure(refusal));
      return;
    }
    goNext('ConfirmPublicKey');
  };
  const { pad, row, askFor, beginNextRow, keepRow, validateRow } = useRowEntry({
    isRight: (position, digits) => isSecretRow(position, digits, isOffline),
    onRow(position, digits) {
      rows.current[position] = digits;
      if (position < rowLetters.length - 1) askFor(position + 1);
      else finish();
    },
  });
  const question = Localize.t('account.pleaseEnterYourSecretNumber');
  const known = rows.current[row];
  const previous = known !== undefined &&
    row > 0 && { label: Localize.t('global.previous'), onPress: () => askFor(row - 1) };
  return (
    <StepFrame
      back={previous || {}}
      isFixed
      name="enter-secret-numbers"
      next={known === undefined ? { isDisabled: true } : { onPress: () => keepRow(known) }}
    >
      <View style={styles.rowQuestion}>
        <Text accessibilityRole="header" style={AppStyles.pbold}>
          {question}
        </Text>
        {known === undefined ? <RowLetter row={row} /> : <SecretNumberRow numbers={known} rowActive rowNumber={row} />}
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
