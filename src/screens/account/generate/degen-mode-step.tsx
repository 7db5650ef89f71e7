/**
 * Asks whether people write down the secret of their first account now or later.
 */
import { Text } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { EncryptionLevels } from '#/base/enums';
import { Localize } from '#/base/localize';
import { StepFrame } from '#/screens/account/steps/step-frame';
import { RadioButton } from '#/ui/kit';
import { styles } from './styles';
import { useGenerate } from './use-generate';

export function DegenModeStep() {
  const { degenMode, secretNumbers, isStoring, setDegenMode, setEncryptionLevel, goNext } = useGenerate();

  const storeNow = () => {
    setEncryptionLevel(EncryptionLevels.Passcode);
    goNext();
  };
  const warn = () => {
    Navigator.showAlertModal({
      type: 'warning',
      text: Localize.t('account.degenModeExplanationConfirm'),
      buttons: [
        { text: Localize.t('global.cancel'), type: 'dismiss' },
        { text: Localize.t('account.degenModeProceedBtn'), type: 'continue', light: true, onPress: storeNow },
      ],
    });
  };
  const next = {
    isLoading: isStoring || !secretNumbers,
    onPress: () => (degenMode ? warn() : goNext('SeedExplanation')),
  };
  return (
    <StepFrame name="degen-mode" next={next} question={Localize.t('account.degenModeExplanation1')}>
      <RadioButton
        checked={!degenMode}
        description={Localize.t('account.imSmartPerson')}
        label={Localize.t('account.safeMode')}
        onPress={() => setDegenMode(false)}
        testID="safe-radio-button"
        value="SAFE"
      />
      <Text style={[AppStyles.subtext, styles.advice, degenMode && AppStyles.colorRed]}>
        {Localize.t('account.degenModeExplanation2')}
      </Text>
      <RadioButton
        checked={degenMode}
        danger
        description={Localize.t('account.imRetard')}
        label={Localize.t('account.degenMode')}
        onPress={() => setDegenMode(true)}
        testID="degen-radio-button"
        value="DEGEN"
      />
    </StepFrame>
  );
}
