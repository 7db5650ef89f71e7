/**
 * Asks whether the app gets the account's secret or only its address.
 */
import { AccessLevels, EncryptionLevels } from '#/base/enums';
import { Localize } from '#/base/localize';
import { StepFrame } from '#/screens/account/steps/step-frame';
import { styles } from '#/screens/account/steps/styles';
import { InfoMessage, RadioButton } from '#/ui/kit';
import { useImport } from './use-import';

const choices = [
  { value: AccessLevels.Full, label: 'account.fullAccess', description: 'account.fullAccessDesc' },
  { value: AccessLevels.Readonly, label: 'account.readOnly', description: 'account.readOnlyDesc' },
];

export function AccessLevelStep() {
  const { account, setAccessLevel, setEncryptionLevel, goNext } = useImport();
  const next = () => {
    const isFull = account.accessLevel === AccessLevels.Full;
    setEncryptionLevel(isFull ? EncryptionLevels.Passcode : EncryptionLevels.None);
    goNext(isFull ? 'SecretType' : 'EnterAddress');
  };
  return (
    <StepFrame name="access-level" next={{ onPress: next }} question={Localize.t('account.pleaseSelectAccountType')}>
      {choices.map(({ value, label, description }) => (
        <RadioButton
          checked={value === account.accessLevel}
          description={Localize.t(description)}
          key={value}
          label={Localize.t(label)}
          onPress={setAccessLevel}
          style={styles.choice}
          value={value}
        />
      ))}
      <InfoMessage icon="IconInfo" label={Localize.t('account.youCanAlwaysGetFullAccess')} type="warning" />
    </StepFrame>
  );
}
