/**
 * Asks in which form people have their secret.
 */
import { Localize } from '#/base/localize';
import { StepFrame } from '#/screens/account/steps/step-frame';
import { styles } from '#/screens/account/steps/styles';
import { RadioButton } from '#/ui/kit';
import { type ImportStep, SecretTypes } from './import-wizard';
import { useImport } from './use-import';

/**
 * The `Record` makes the compiler ask for a step when a secret type is added. Only the mnemonic
 * takes a detour, through the warning that leads to `EnterMnemonic`.
 */
const entrySteps: Record<SecretTypes, ImportStep> = {
  [SecretTypes.SecretNumbers]: 'EnterSecretNumbers',
  [SecretTypes.FamilySeed]: 'EnterSeed',
  [SecretTypes.Mnemonic]: 'MnemonicAlert',
};

/**
 * The choice is kept in the wizard and not here, and it decides the next step only when people go
 * on. Each value of `SecretTypes` is also part of two translation keys, `account.${type}` and
 * `account.${type}Desc`, so a new type needs both texts.
 */
export function SecretTypeStep() {
  const { secretType, setSecretType, goNext } = useImport();
  return (
    <StepFrame
      name="secret-type"
      next={{ onPress: () => goNext(entrySteps[secretType]) }}
      question={Localize.t('account.pleaseSelectAccountSecretType')}
    >
      {Object.values(SecretTypes).map((type) => (
        <RadioButton
          checked={type === secretType}
          description={Localize.t(`account.${type}Desc`)}
          key={type}
          label={Localize.t(`account.${type}`)}
          onPress={setSecretType}
          style={styles.choice}
          value={type}
        />
      ))}
    </StepFrame>
  );
}
