/**
 * Asks what will open the account's key: the passcode of the app, or a password for this account only.
 */
import { useContext } from 'react';
import { EncryptionLevels } from '#/base/enums';
import { Localize } from '#/base/localize';
import { ensurePasscode } from '#/screens/overlays/account-key';
import { RadioButton } from '#/ui/kit';
import { StepFrame } from './step-frame';
import { StepsContext } from './steps-context';
import { styles } from './styles';

/**
 * `value` is what gets stored in the account's record. The buttons appear in this order.
 */
const choices = [
  {
    value: EncryptionLevels.Passcode,
    testID: 'passcode-radio-button',
    label: 'global.standard',
    labelSmall: 'account.signWithPasscode',
    description: 'account.passcodeOptionDesc',
  },
  {
    value: EncryptionLevels.Passphrase,
    testID: 'passphrase-radio-button',
    label: 'global.extraSecurity',
    labelSmall: 'account.signWithPassword',
    description: 'account.passwordOptionDesc',
  },
] as const;

/**
 * Holds no state of its own. Each press writes the level to the wizard's record, which renders the
 * step again with the new choice, and the choice is still there when people come back. The record
 * starts with `Passcode`, so that button is checked at first unless the wizard has set another
 * level.
 */
export function SecurityStep() {
  const { account, setEncryptionLevel, goNext } = useContext(StepsContext);
  const { encryptionLevel } = account;
  const next = async () => {
    // A password is chosen in its own step, so this way doesn't ask for the passcode. The other
    // way waits for `ensurePasscode`, and people stay on this step if it returns `false`.
    if (encryptionLevel === EncryptionLevels.Passphrase) goNext('PassphraseStep');
    else if (await ensurePasscode(Localize.t('account.addAccount'))) goNext('LabelStep');
  };
  return (
    <StepFrame name="security" next={{ onPress: next }} question={Localize.t('account.chooseWisely')}>
      {choices.map(({ value, testID, label, labelSmall, description }) => (
        <RadioButton
          checked={value === encryptionLevel}
          description={Localize.t(description)}
          key={value}
          label={Localize.t(label)}
          labelSmall={Localize.t(labelSmall)}
          onPress={setEncryptionLevel}
          testID={testID}
          style={styles.choice}
          value={value}
        />
      ))}
    </StepFrame>
  );
}
