/**
 * Asks whether people write down the secret of their first account now or later.
 */
import { Text } from 'react-native';
import { AppStyles } from '#/app/theme';
import { EncryptionLevels } from '#/base/enums';
import { Localize } from '#/base/localize';
import { StepFrame } from '#/screens/account/steps/step-frame';
import { confirmInAlert } from '#/screens/overlays/alert/confirm-in-alert';
import { RadioButton } from '#/ui/kit';
import { styles } from './styles';
import { useGenerate } from './use-generate';

/**
 * The choice decides the route. Safe mode goes on to the explanation and the secret numbers, while
 * degen mode skips all further steps and stores the account from here.
 */
export function DegenModeStep() {
  const { degenMode, secretNumbers, isStoring, setDegenMode, setEncryptionLevel, goNext } = useGenerate();

  const storeNow = async () => {
    const text = Localize.t('account.degenModeExplanationConfirm');
    const proceed = Localize.t('account.degenModeProceedBtn');
    // Unless people confirm the warning, they stay on this step with nothing stored and the level
    // unchanged.
    if (!(await confirmInAlert({ type: 'warning', text, proceed }))) return;
    // Must come before `goNext`. Without a step name, `goNext` stores the account at once, and
    // this route never reaches a later step where a level could be chosen.
    setEncryptionLevel(EncryptionLevels.Passcode);
    goNext();
  };
  // The account is generated only after the screen has appeared, so `secretNumbers` can still be
  // `undefined` here. The button shows that it is loading until they exist, and also while the
  // account is being stored.
  const next = {
    isLoading: isStoring || !secretNumbers,
    onPress: () => (degenMode ? storeNow() : goNext('SeedExplanation')),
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
