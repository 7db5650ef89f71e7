/**
 * Makes a new account. Either its secret numbers are written down and checked before anything is stored, or the user asks
 * to do so later: then the vault keeps them until this wizard comes back with them.
 */
import { Navigator } from '#/app/navigation/navigator';
import { Localize } from '#/base/localize';
import { AccountLib, type XRPL_Account } from '#/ledger/account';
import type { ClosingStep, Steps } from '#/screens/account/steps/steps-context';
import { Wizard } from '#/screens/account/steps/wizard';
import { Admission } from '#/services/admission';
import { AccountRepository } from '#/storage/repositories';

export type GenerateStep =
  ClosingStep | 'DegenMode' | 'SeedExplanation' | 'ViewPrivateKey' | 'ConfirmSeed' | 'ViewPublicKey';

export interface GenerateOptions {
  /** Rows of an account that was stored before they were written down. */
  initial?: { step: GenerateStep; secretNumbers: string[] };
}

export interface GenerateSteps extends Steps {
  /** The numbers are written down later. */
  degenMode: boolean;
  /** None until the account is made. */
  secretNumbers?: string[];
  goNext(step?: GenerateStep): void;
  setDegenMode(isOn: boolean): void;
}

/** Only the first account may do without a backup for a while. */
const firstStep = (): GenerateStep => (AccountRepository.count() === 0 ? 'DegenMode' : 'SeedExplanation');

export class GenerateWizard extends Wizard<GenerateStep> {
  private generatedAccount?: XRPL_Account;
  private degenMode: boolean;

  constructor({ initial }: GenerateOptions) {
    super(initial?.step ?? firstStep());
    this.degenMode = Boolean(initial);
    if (initial) this.take(AccountLib.derive.secretNumbers(initial.secretNumbers));
  }

  /** Takes a moment: the screen calls it once it stands. */
  generate(): void {
    if (this.generatedAccount) return;
    this.take(AccountLib.generate.secretNumbers());
    this.changed();
  }

  private take(generated: XRPL_Account): void {
    const { address, keypair } = generated;
    this.generatedAccount = generated;
    this.describe({ address, publicKey: keypair.publicKey });
  }

  get steps(): GenerateSteps {
    const { degenMode, generatedAccount } = this;
    return {
      ...this.commonSteps,
      wizard: 'generate',
      degenMode,
      secretNumbers: generatedAccount?.secret.secretNumbers,
      goNext: this.whileShown((step) => this.goNext(step)),
      setDegenMode: this.setter((isOn) => {
        this.degenMode = isOn;
      }),
    };
  }

  protected override forget(): void {
    super.forget();
    this.generatedAccount = undefined;
  }

  private goNext(requested?: GenerateStep): void {
    if (requested) this.show(requested);
    else this.store(() => (this.currentStep === 'ConfirmSeed' ? this.finishBackup() : this.saveAccount()));
  }

  private async saveAccount(): Promise<void> {
    const { account, generatedAccount, passphrase, currentStep } = this;
    if (!generatedAccount) throw new Error('The account is not made yet.');
    if (!(await this.ensureVaultKey())) return;
    const degenMode = generatedAccount.secret.secretNumbers?.join('.');
    // From any other step they are on paper already.
    const backup = currentStep === 'DegenMode' && { additionalInfoString: JSON.stringify({ degenMode }) };
    await Admission.admit({ ...account, ...backup }, generatedAccount, passphrase);
    this.forget();
    await Navigator.popToRoot();
  }

  /** The numbers are on paper now. */
  private async finishBackup(): Promise<void> {
    await AccountRepository.update({ address: this.account.address, additionalInfoString: '{}' });
    this.forget();
    Navigator.showAlertModal({
      type: 'success',
      text: Localize.t('account.degenModeNowDone'),
      buttons: [{ text: Localize.t('global.ok'), type: 'dismiss' }],
    });
    await Navigator.popToRoot();
  }
}
