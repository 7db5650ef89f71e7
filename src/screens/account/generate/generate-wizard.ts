/**
 * Creates a new account. Before it is stored, people write down its secret numbers and type them again. They can
 * postpone this for their first account: the vault then keeps the numbers until people open this wizard again and write
 * them down.
 */
import { Navigator } from '#/app/navigation/navigator';
import { Localize } from '#/base/localize';
import { AccountLib, type XRPL_Account } from '#/ledger/account';
import type { ClosingStep, WizardSteps } from '#/screens/account/steps/steps-context';
import { Wizard } from '#/screens/account/steps/wizard';
import { Admission } from '#/services/admission';
import { Arrivals } from '#/services/links/arrivals';
import { AccountRepository } from '#/storage/repositories';

export type GenerateStep =
  ClosingStep | 'DegenMode' | 'SeedExplanation' | 'ViewPrivateKey' | 'ConfirmSeed' | 'ViewPublicKey';

export interface GenerateOptions {
  /** Continues a postponed backup. `secretNumbers` are the rows of the stored account. */
  initial?: { step: GenerateStep; secretNumbers: string[] };
}

export interface GenerateSteps extends WizardSteps {
  /** `true` when people write the numbers down later, or do so now for an account that is stored already. */
  degenMode: boolean;
  /** `undefined` until the account is created. */
  secretNumbers?: string[];
  goNext(step?: GenerateStep): void;
  setDegenMode(isOn: boolean): void;
}

/** Only the backup of the first account can be postponed. */
const firstStep = (): GenerateStep => (AccountRepository.count() === 0 ? 'DegenMode' : 'SeedExplanation');

export class GenerateWizard extends Wizard<GenerateStep> {
  private generatedAccount?: XRPL_Account;
  private degenMode: boolean;

  constructor({ initial }: GenerateOptions) {
    super(initial?.step ?? firstStep());
    this.degenMode = Boolean(initial);
    if (initial) this.take(AccountLib.derive.secretNumbers(initial.secretNumbers));
  }

  /** Blocks the page for a moment, so the screen should appear before it calls this. */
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
    // In all other steps, people have written the numbers down already.
    const backup = currentStep === 'DegenMode' && { additionalInfoString: JSON.stringify({ degenMode }) };
    await Admission.admit({ ...account, ...backup }, generatedAccount, passphrase);
    this.forget();
    await Arrivals.leaveAccounts();
  }

  /** People have written the numbers down now, so the stored copy is deleted. */
  private async finishBackup(): Promise<void> {
    await AccountRepository.update({ address: this.account.address, additionalInfoString: '{}' });
    this.forget();
    Navigator.showAlertModal({
      type: 'success',
      text: Localize.t('account.degenModeNowDone'),
      buttons: [{ text: Localize.t('global.ok'), type: 'dismiss' }],
    });
    await Arrivals.leaveAccounts();
  }
}
