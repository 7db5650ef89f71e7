/**
 * Imports an existing account by its secret, by its address alone, or by the card that has its key. Decides which step
 * comes next, and refuses accounts that the app already has.
 */
import { Prompt } from '#/app/dialogs';
import { confirm } from '#/app/dialogs/questions';
import type { TangemCard } from '#/base/card';
import { type AccessLevels, AccountTypes, EncryptionLevels, hasOwnKey, hasVault, isOnCard } from '#/base/enums';
import { Localize, type TranslationKey } from '#/base/localize';
import { LONGEST_WAIT } from '#/base/within';
import { XRPL_Account } from '#/ledger/account';
import { ifReachable } from '#/ledger/network/if-reachable';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { errorOf } from '#/ledger/network/reply';
import { askToRefill } from '#/screens/account/steps/ask-to-refill';
import type { ClosingStep, WizardSteps } from '#/screens/account/steps/steps-context';
import { Wizard } from '#/screens/account/steps/wizard';
import { Admission } from '#/services/admission';
import { TangemHelpers } from '#/services/cards/tangem-helpers';
import { openKiplet } from '#/services/kiplets/open-kiplet';
import { Arrivals } from '#/services/links/arrivals';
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

/** How the wizard was opened. At most one of these is set. */
export interface ImportOptions {
  /** A read-only account in the app that now gets its secret. */
  upgradeAccount?: Account;
  tangemCard?: TangemCard;
  /** The alphabet of another ledger, if the secret is written with it. */
  alternativeSeedAlphabet?: AlternativeSeedAlphabet;
  /** `true` when people have made the numbers by hand, so that the last digit of each row is no check digit. */
  importOfflineSecretNumber?: boolean;
}

export interface ImportSteps extends WizardSteps {
  secretType: SecretTypes;
  alternativeSeedAlphabet?: AlternativeSeedAlphabet;
  importOfflineSecretNumber: boolean;
  /** `true` while the wizard asks the ledger about the account. */
  isLoading: boolean;
  card?: TangemCard;
  goNext(step?: ImportStep): void;
  setAccessLevel(level: AccessLevels): void;
  setSecretType(type: SecretTypes): void;
  setImportedAccount(account: XRPL_Account): void;
  /** Takes the signed proof that the card has the account's key. */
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
  /** The address of the read-only account that gets its secret from this import. */
  private upgradeTarget?: string;
  private isLoading = false;
  private unusedOn?: string;

  constructor(private readonly options: ImportOptions) {
    super(firstStep(options));
    this.describe({ type: AccountTypes.Regular });
    this.upgradeTarget = options.upgradeAccount?.address;
    if (options.tangemCard) this.takeCard(options.tangemCard);
  }

  get steps(): ImportSteps {
    const { tangemCard: card, alternativeSeedAlphabet, importOfflineSecretNumber = false } = this.options;
    const { secretType, isLoading, unusedOn } = this;
    return {
      ...this.commonSteps,
      wizard: 'import',
      ...{ secretType, isLoading, unusedOn, card, alternativeSeedAlphabet, importOfflineSecretNumber },
      goNext: this.whileShown((step) => this.goNext(step)),
      setAccessLevel: this.setter((accessLevel) => {
        // A read-only account has no key, so people aren't asked for a passcode or password.
        const hasKey = hasOwnKey({ accessLevel });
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

  private takeCard(card: TangemCard): void {
    const publicKey = TangemHelpers.GetWalletDerivedPublicKey(card);
    this.takeAccount(new XRPL_Account({ keypair: { publicKey } }));
    const additionalInfoString = JSON.stringify(card);
    this.describe({ type: AccountTypes.Tangem, encryptionLevel: EncryptionLevels.Physical, additionalInfoString });
  }

  /** Keeps only the address and the keys, because the rest of the secret isn't needed any more. */
  private takeAccount({ address, keypair }: XRPL_Account): void {
    const { label, ...account } = this.account;
    this.importedAccount = new XRPL_Account({ address, keypair });
    this.account = { ...account, address, publicKey: keypair.publicKey };
    // The label belongs to one account, so another account starts without it.
    if (label && address === account.address) this.account.label = label;
  }

  protected override forget(): void {
    super.forget();
    this.importedAccount = undefined;
  }

  override goBack(): void {
    this.isLoading = false;
    if (this.currentStep === 'ConfirmPublicKey' && !isOnCard(this.account)) this.askToGoBack();
    else super.goBack();
  }

  private askToGoBack(): void {
    // Ends this visit of the step. Otherwise, the ledger's answer would open the next one while people think.
    this.enter('ConfirmPublicKey');
    const goBack = () => {
      this.upgradeTarget = this.options.upgradeAccount?.address;
      super.goBack();
    };
    askToRefill(this.whileShown(goBack));
  }

  private async goNext(requested?: ImportStep): Promise<void> {
    if (!requested) return this.store(() => this.importAccount());
    const { upgradeTarget, currentStep } = this;
    const refusal = this.refusalOf(requested);
    if (refusal) {
      if (requested === 'ConfirmPublicKey') this.forget();
      return Prompt(Localize.t('global.error'), Localize.t(refusal, { address: this.account.address }));
    }
    // If the app has the account without its secret, this import adds the secret.
    this.upgradeTarget ??= this.findStored(requested)?.address;

    let next = requested;
    if (currentStep === 'ConfirmPublicKey' && !this.options.alternativeSeedAlphabet) {
      const { stay } = this;
      this.isLoading = true;
      this.changed();
      const mayBeMistyped = this.mayBeMistyped();
      // The ledger's answer can show a slip in the secret.
      const isActivated = await this.isActivated(mayBeMistyped ? LONGEST_WAIT : undefined);
      const isMeant = isActivated !== undefined || !mayBeMistyped || (await this.confirmAddress(stay));
      // The user has gone back, and may have typed another secret since.
      if (stay.aborted) return;
      this.isLoading = false;
      if (!isMeant) return this.changed();
      if (isActivated === false) {
        next = 'ExplainActivation';
        this.unusedOn = mayBeMistyped ? NetworkService.getNetwork().name : undefined;
      }
    }
    if (upgradeTarget && next === 'ConfirmPublicKey') next = 'SecurityStep';
    // The account is in the app already and keeps its label.
    if (upgradeTarget && next === 'LabelStep') next = 'FinishStep';
    this.show(next);
  }

  /** Returns why the account can't be imported. An account that the app has without its secret isn't refused. */
  private refusalOf(requested: ImportStep): TranslationKey | undefined {
    const { address = '' } = this.account;
    if (this.upgradeTarget) {
      const isOther = requested === 'ConfirmPublicKey' && address !== this.upgradeTarget;
      return isOther ? 'account.upgradeAccountSecretIsNotMatch' : undefined;
    }
    const stored = this.findStored(requested);
    if (!stored) return undefined;
    if (!hasVault(this.account)) return 'account.accountAlreadyExist';
    return hasOwnKey(stored) ? 'account.importingSecretAccountExist' : undefined;
  }

  /** The app's account with the same address, if the wizard knows the address by this step. */
  private findStored(requested: ImportStep): Account | undefined {
    const { address = '' } = this.account;
    const isKnown = requested === 'ConfirmPublicKey' || requested === 'LabelStep';
    return isKnown ? AccountRepository.findOne({ address }) : undefined;
  }

  /** Returns `undefined` if the ledger doesn't answer in time. */
  private async isActivated(seconds?: number): Promise<boolean | undefined> {
    const { address = '' } = this.account;
    const reply = await ifReachable(() => LedgerService.getAccountInfo(address), seconds).catch(() => undefined);
    return reply && errorOf(reply) !== 'actNotFound';
  }

  /** Without the ledger, only people can notice a slip in their secret. */
  private confirmAddress(until: AbortSignal): Promise<boolean> {
    return confirm({
      title: Localize.t('global.warning'),
      message: Localize.t('account.accountUncheckedExplain', { address: this.account.address }),
      proceed: Localize.t('global.continue'),
      until,
    });
  }

  /** A secret with a slip leads to an address that the app can't know already. A card makes no slips. */
  private mayBeMistyped(): boolean {
    const { address = '' } = this.account;
    return hasVault(this.account) && !this.upgradeTarget && AccountRepository.getRegularKeys(address).length === 0;
  }

  private async importAccount(): Promise<void> {
    if (!(await this.ensureVaultKey())) return;
    const account = await this.admit();
    this.forget();
    const { alternativeSeedAlphabet: originData } = this.options;
    const identifier = originData?.params.kiplet;
    await Arrivals.leaveAccounts(identifier ? undefined : 'Home');
    if (identifier) await openKiplet({ account, identifier, origin: KipletOrigin.IMPORT_ACCOUNT, originData });
  }

  private admit(): Promise<Account> {
    const { account, importedAccount, passphrase, tangemSignature } = this;
    const { tangemCard } = this.options;
    if (!hasOwnKey(account)) return Admission.admitReadonly(account);
    if (tangemCard && tangemSignature) return Admission.admitCard(account, tangemCard, tangemSignature);
    if (!importedAccount) throw new Error('There is no account to import.');
    return Admission.admit(account, importedAccount, passphrase);
  }
}
