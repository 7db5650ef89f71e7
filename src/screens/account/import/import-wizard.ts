/**
 * Brings an account into the app that exists already: by its secret, by its address alone, or by the card that has its
 * key. Decides which step follows, and refuses what the app has.
 */
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import type { Card } from '#/base/card';
import { AccessLevels, AccountTypes, EncryptionLevels } from '#/base/enums';
import { Localize } from '#/base/localize';
import { XRPL_Account } from '#/ledger/account';
import { ifReachable } from '#/ledger/network/if-reachable';
import { LedgerService } from '#/ledger/network/ledger-service';
import { errorOf } from '#/ledger/network/reply';
import type { ClosingStep, Steps } from '#/screens/account/steps/steps-context';
import { Wizard } from '#/screens/account/steps/wizard';
import { Admission } from '#/services/admission';
import { TangemHelpers } from '#/services/cards/tangem-helpers';
import { openKiplet } from '#/services/kiplets/open-kiplet';
import type { AlternativeSeedAlphabet } from '#/services/links/read-text';
import { KipletOrigin } from '#/services/payload/origins';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';

export type ImportStep =
  | ClosingStep
  | 'AccessLevel'
  | 'SecretType'
  | 'EnterAddress'
  | 'EnterSecretNumbers'
  | 'EnterSeed'
  | 'MnemonicAlert'
  | 'EnterMnemonic'
  | 'VerifySignature'
  | 'ConfirmPublicKey';

export const SecretTypes = {
  SecretNumbers: 'secretNumbers',
  FamilySeed: 'familySeed',
  Mnemonic: 'mnemonic',
} as const;
export type SecretTypes = (typeof SecretTypes)[keyof typeof SecretTypes];

/** How the wizard was opened: plainly, or by one of these. */
export interface ImportOptions {
  /** A read-only account of the app that gets its secret. */
  upgradeAccount?: Account;
  tangemCard?: Card;
  /** The secret is written with the letters of another ledger. */
  alternativeSeedAlphabet?: AlternativeSeedAlphabet;
  /** The rows were made by hand, without digits that check them. */
  importOfflineSecretNumber?: boolean;
}

export interface ImportSteps extends Steps {
  secretType: SecretTypes;
  alternativeSeedAlphabet?: AlternativeSeedAlphabet;
  importOfflineSecretNumber: boolean;
  /** The ledger is being asked about the account. */
  isLoading: boolean;
  card?: Card;
  goNext(step?: ImportStep): void;
  /** Whoever thinks about going back is led on by no answer. */
  hesitate(): void;
  setAccessLevel(level: AccessLevels): void;
  setSecretType(type: SecretTypes): void;
  setImportedAccount(account: XRPL_Account): void;
  /** The proof that the card has the account's key. */
  setTangemSignature(blob: string): void;
}

function firstStep(options: ImportOptions): ImportStep {
  if (options.upgradeAccount) return 'SecretType';
  if (options.tangemCard) return 'VerifySignature';
  if (options.alternativeSeedAlphabet) return 'EnterSeed';
  return options.importOfflineSecretNumber ? 'EnterSecretNumbers' : 'AccessLevel';
}

export class ImportWizard extends Wizard<ImportStep> {
  private importedAccount?: XRPL_Account;
  private tangemSignature?: string;
  private secretType: SecretTypes = SecretTypes.SecretNumbers;
  /** Address of the read-only account that this import gives its secret to. */
  private upgradeTarget?: string;
  private isLoading = false;
  /** Of the look-up on the ledger, whose answer leads on. */
  private question = new AbortController();

  constructor(private readonly options: ImportOptions) {
    super(firstStep(options));
    this.describe({ type: AccountTypes.Regular });
    this.upgradeTarget = options.upgradeAccount?.address;
    if (options.tangemCard) this.takeCard(options.tangemCard);
  }

  get steps(): ImportSteps {
    const { tangemCard: card, alternativeSeedAlphabet, importOfflineSecretNumber = false } = this.options;
    const { secretType, isLoading } = this;
    return {
      ...this.commonSteps,
      wizard: 'import',
      ...{ secretType, isLoading, card, alternativeSeedAlphabet, importOfflineSecretNumber },
      goNext: this.whileShown((step) => this.goNext(step)),
      hesitate: this.whileShown(() => this.hesitate()),
      setAccessLevel: this.setter((accessLevel) => {
        // Where there is no key, nobody is asked for what opens it.
        const hasKey = accessLevel === AccessLevels.Full;
        this.describe({ accessLevel, encryptionLevel: hasKey ? EncryptionLevels.Passcode : EncryptionLevels.None });
      }),
      setImportedAccount: this.setter((imported) => this.takeAccount(imported)),
      setSecretType: this.setter((type) => {
        this.secretType = type;
      }),
      setTangemSignature: this.setter((blob) => {
        this.tangemSignature = blob;
      }),
    };
  }

  private takeCard(card: Card): void {
    const publicKey = TangemHelpers.GetWalletDerivedPublicKey(card);
    this.takeAccount(new XRPL_Account({ keypair: { publicKey } }));
    const additionalInfoString = JSON.stringify(card);
    this.describe({ type: AccountTypes.Tangem, encryptionLevel: EncryptionLevels.Physical, additionalInfoString });
  }

  /** The key alone: whatever else the secret consists of, nobody needs it from here on. */
  private takeAccount({ address, keypair }: XRPL_Account): void {
    const { label, ...account } = this.account;
    this.importedAccount = new XRPL_Account({ address, keypair });
    this.account = { ...account, address, publicKey: keypair.publicKey };
    // A label is meant for one account.
    if (label && address === account.address) this.account.label = label;
  }

  protected override forget(): void {
    super.forget();
    this.importedAccount = undefined;
  }

  override goBack(): void {
    if (this.currentStep === 'ConfirmPublicKey') this.upgradeTarget = this.options.upgradeAccount?.address;
    this.hesitate();
    super.goBack();
  }

  private hesitate(): void {
    this.question.abort();
    this.isLoading = false;
    this.changed();
  }

  private async goNext(requested?: ImportStep): Promise<void> {
    if (!requested) return this.store(() => this.importAccount());
    const { upgradeTarget, currentStep } = this;
    const refusal = this.refusalOf(requested);
    if (refusal) {
      if (requested === 'ConfirmPublicKey') this.forget();
      Prompt(Localize.t('global.error'), Localize.t(refusal, { address: this.account.address }));
      return;
    }

    let next = requested;
    if (currentStep === 'ConfirmPublicKey' && !this.options.alternativeSeedAlphabet) {
      this.question = new AbortController();
      const stay = AbortSignal.any([this.stay, this.question.signal]);
      const isActivated = await this.isActivated();
      // The user went back, and may have typed another secret since.
      if (stay.aborted) return;
      this.isLoading = false;
      if (!isActivated) next = 'ExplainActivation';
    }
    if (upgradeTarget && next === 'ConfirmPublicKey') next = 'SecurityStep';
    // It keeps the label that it has.
    if (upgradeTarget && next === 'LabelStep') next = 'FinishStep';
    this.show(next);
  }

  /** Why the account can't come in. One that the app has without its secret may, and becomes the target. */
  private refusalOf(requested: ImportStep): string | undefined {
    const { address = '', accessLevel, type } = this.account;
    if (this.upgradeTarget) {
      const isOther = requested === 'ConfirmPublicKey' && address !== this.upgradeTarget;
      return isOther ? 'account.upgradeAccountSecretIsNotMatch' : undefined;
    }
    if (requested !== 'ConfirmPublicKey' && requested !== 'LabelStep') return undefined;
    const stored = AccountRepository.findOne({ address });
    if (!stored) return undefined;
    const hasSecret = accessLevel === AccessLevels.Full && type === AccountTypes.Regular;
    if (!hasSecret) return 'account.accountAlreadyExist';
    if (stored.accessLevel === AccessLevels.Full) return 'account.importingSecretAccountExist';
    this.upgradeTarget = address;
  }

  /** An account counts as activated unless the ledger says that it has none. */
  private async isActivated(): Promise<boolean> {
    this.isLoading = true;
    this.changed();
    const { address = '' } = this.account;
    const reply = await ifReachable(() => LedgerService.getAccountInfo(address)).catch(() => undefined);
    return reply === undefined || errorOf(reply) !== 'actNotFound';
  }

  private async importAccount(): Promise<void> {
    if (!(await this.ensureVaultKey())) return;
    const account = await this.admit();
    this.forget();
    const { alternativeSeedAlphabet: originData } = this.options;
    const identifier = originData?.params.kiplet;
    await Navigator.popToRoot();
    if (identifier) await openKiplet({ account, identifier, origin: KipletOrigin.IMPORT_ACCOUNT, originData });
    else requestAnimationFrame(() => Navigator.navigateToTab('Home'));
  }

  private admit(): Promise<Account> {
    const { account, importedAccount, passphrase, tangemSignature } = this;
    const { tangemCard } = this.options;
    if (account.accessLevel === AccessLevels.Readonly) return Admission.admitReadonly(account);
    if (tangemCard && tangemSignature) return Admission.admitCard(account, tangemCard, tangemSignature);
    if (!importedAccount) throw new Error('There is no account to import.');
    return Admission.admit(account, importedAccount, passphrase);
  }
}
