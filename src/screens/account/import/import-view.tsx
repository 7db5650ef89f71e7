/**
 * The screen of the wizard that imports an existing account.
 */
import { Component } from 'react';
import { AppScreens } from '#/base/constants';
import type { Options } from '#/platform/navigation';
import { closingSteps } from '#/screens/account/steps/closing-steps';
import { type StepEntry, WizardScreen } from '#/screens/account/steps/wizard-screen';
import { AccessLevelStep } from './access-level-step';
import { ConfirmPublicKeyStep } from './confirm-public-key-step';
import { EnterAddressStep } from './enter-address-step';
import { EnterMnemonicStep } from './enter-mnemonic-step';
import { EnterSecretNumbers } from './enter-secret-numbers-step';
import { EnterSeedStep } from './enter-seed-step';
import { type ImportOptions, type ImportStep, ImportWizard } from './import-wizard';
import { MnemonicAlertStep } from './mnemonic-alert-step';
import { SecretTypeStep } from './secret-type-step';
import { VerifySignatureStep } from './verify-signature-step';

/**
 * Typed as a `Record` over `ImportStep`, so a step added to that union doesn't compile until it
 * has an entry here. `closingSteps` is spread last, so its entry would win if both had the same
 * key.
 */
const table: Record<ImportStep, StepEntry> = {
  AccessLevel: { title: 'account.accountType', Step: AccessLevelStep, isExit: true },
  SecretType: { title: 'account.secretType', Step: SecretTypeStep },
  EnterAddress: { title: 'global.address', Step: EnterAddressStep },
  EnterSecretNumbers: { title: 'account.secretNumbers', Step: EnterSecretNumbers },
  EnterSeed: { title: 'account.familySeed', Step: EnterSeedStep },
  MnemonicAlert: { title: 'account.mnemonic', Step: MnemonicAlertStep },
  EnterMnemonic: { title: 'account.mnemonic', Step: EnterMnemonicStep },
  VerifySignature: { title: 'account.verifyTangemCard', Step: VerifySignatureStep },
  ConfirmPublicKey: { title: 'account.publicAddress', Step: ConfirmPublicKeyStep },
  ...closingSteps,
};
/**
 * Differs from `table` in one title only: the same `EnterSeedStep` serves both, and reads the
 * alphabet from the wizard to choose its texts.
 */
const foreignSecret: typeof table = { ...table, EnterSeed: { title: 'account.importSecret', Step: EnterSeedStep } };

export class AccountImportView extends Component<ImportOptions & { componentId: string }> {
  static screenName = AppScreens.Account.Import;
  static options: Options = { bottomTabs: { visible: false } };

  /**
   * Created once per mounted screen, so a new render keeps the current step and the entered
   * account. Creating it in `render` would start the import again each time. The wizard takes its
   * options from the first props, and later props don't reach it.
   */
  private readonly wizard = new ImportWizard(this.props);

  override render() {
    const { componentId, alternativeSeedAlphabet } = this.props;
    return (
      <WizardScreen
        componentId={componentId}
        table={alternativeSeedAlphabet ? foreignSecret : table}
        wizard={this.wizard}
      />
    );
  }
}
