/**
 * Asks whether the app gets the account's secret or only its address.
 */
import { AccessLevels, hasOwnKey } from '#/base/enums';
import { Localize } from '#/base/localize';
import { StepFrame } from '#/screens/account/steps/step-frame';
import { styles } from '#/screens/account/steps/styles';
import { levelTexts } from '#/screens/components/account-access';
import { InfoMessage, RadioButton } from '#/ui/kit';
import { useImport } from './use-import';

/**
 * Offers one choice for each value of `AccessLevels`, so a new level appears here by itself but
 * needs its texts in `levelTexts`. The wizard holds the selected level, not this component, so the
 * mark follows `account.accessLevel`.
 */
export function AccessLevelStep() {
  const { account, setAccessLevel, goNext } = useImport();
  // Decided at the moment of the press from the level selected by then. An account with its own
  // key goes on to the type of its secret, and any other one only has to give an address.
  const next = () => goNext(hasOwnKey(account) ? 'SecretType' : 'EnterAddress');
  return (
    <StepFrame name="access-level" next={{ onPress: next }} question={Localize.t('account.pleaseSelectAccountType')}>
      {Object.values(AccessLevels).map((value) => (
        <RadioButton
          checked={value === account.accessLevel}
          description={Localize.t(levelTexts[value].description)}
          key={value}
          label={Localize.t(levelTexts[value].name)}
          onPress={setAccessLevel}
          style={styles.choice}
          value={value}
        />
      ))}
      <InfoMessage icon="IconInfo" label={Localize.t('account.youCanAlwaysGetFullAccess')} type="warning" />
    </StepFrame>
  );
}
