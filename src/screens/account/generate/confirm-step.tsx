/**
 * Asks people to type the secret numbers again from their paper. This proves that their copy is correct.
 */
import { Text, View } from 'react-native';
import { VibrateHapticFeedback } from '#/app/dialogs';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { RowLetter, rowLetters } from '#/screens/account/steps/row-letter';
import { StepFrame } from '#/screens/account/steps/step-frame';
import { styles } from '#/screens/account/steps/styles';
import { useRowEntry } from '#/screens/account/steps/use-row-entry';
import { SecretNumberInput } from '#/screens/components/secret-number-input/secret-number-input';
import { useGenerate } from './use-generate';

export function ConfirmStep() {
  const { secretNumbers, degenMode, isStoring, goNext, goBack } = useGenerate();
  // In a postponed backup the account is stored already. Calling `goNext` without a step finishes the backup.
  const goOn = () => goNext(degenMode ? undefined : 'ViewPublicKey');
  const { pad, row, askFor, beginNextRow, validateRow } = useRowEntry({
    isRight: (position, digits) => digits === secretNumbers?.[position],
    onRow(position) {
      askFor(position + 1);
      const isLast = position === rowLetters.length - 1;
      VibrateHapticFeedback(isLast ? 'notificationSuccess' : 'impactHeavy');
      if (isLast) goOn();
    },
  });

  const back = () => {
    VibrateHapticFeedback('impactHeavy');
    if (row > 0) askFor(row - 1);
    else goBack();
  };
  const letter = rowLetters[row];
  const question = letter && Localize.t('account.confirmNumbersOfRow', { row: letter });
  return (
    <StepFrame
      back={{ onPress: back }}
      isFixed
      name="confirm-private"
      // The step after the last row opens by itself. People only need the button if the backup couldn't be recorded.
      next={{ isDisabled: question !== undefined, isLoading: isStoring, onPress: goOn }}
    >
      <View style={styles.rowQuestion}>
        {question ? (
          <>
            <RowLetter row={row} />
            <Text accessibilityRole="header" style={AppStyles.pbold}>
              {question}
            </Text>
            <Text style={[AppStyles.p, styles.explanation]}>{Localize.t('account.pleaseRepeatTheNumbers')}</Text>
          </>
        ) : (
          <Text style={[AppStyles.pbold, AppStyles.textCenterAligned]}>
            {Localize.t('account.allDoneYouCanGoToNextStepNow')}
          </Text>
        )}
      </View>
      <SecretNumberInput onNextRow={beginNextRow} question={question} ref={pad} validateRow={validateRow} />
    </StepFrame>
  );
}
