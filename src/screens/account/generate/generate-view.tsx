/**
 * The screen of the wizard that creates a new account.
 */
import { Component } from 'react';
import { AppScreens } from '#/base/constants';
import { afterInteractions } from '#/platform/interactions';
import type { Options } from '#/platform/navigation';
import { closingSteps } from '#/screens/account/steps/closing-steps';
import { type StepEntry, WizardScreen } from '#/screens/account/steps/wizard-screen';
import { ConfirmStep } from './confirm-step';
import { DegenModeStep } from './degen-mode-step';
import { type GenerateOptions, type GenerateStep, GenerateWizard } from './generate-wizard';
import { SeedExplanationStep } from './seed-explanation-step';
import { ViewPrivateKeyStep } from './view-private-key-step';
import { ViewPublicKeyStep } from './view-public-key-step';

/**
 * The `Record` type makes the compiler ask for an entry for each `GenerateStep`, so a new step
 * can't be forgotten here. `isExit` is set on the two steps with which a new account can begin.
 */
const table: Record<GenerateStep, StepEntry> = {
  DegenMode: { title: 'account.newAccountSafeOrDegenTitle', Step: DegenModeStep, isExit: true },
  SeedExplanation: { title: 'global.important', Step: SeedExplanationStep, isExit: true },
  ViewPrivateKey: { title: 'account.secretNumbers', Step: ViewPrivateKeyStep },
  ConfirmSeed: { title: 'global.confirm', Step: ConfirmStep },
  ViewPublicKey: { title: 'account.publicAddress', Step: ViewPublicKeyStep },
  ...closingSteps,
};

export class AccountGenerateView extends Component<GenerateOptions & { componentId: string }> {
  static screenName = AppScreens.Account.Generate;
  static options: Options = { bottomTabs: { visible: false } };

  /**
   * Created once with the component, so the generated account and the current step survive each
   * render. Props that change later don't reach the wizard.
   */
  private readonly wizard = new GenerateWizard(this.props);

  override componentDidMount(): void {
    // Generating blocks the page, so it waits for running interactions and then for one more
    // frame. For a postponed backup this does nothing, because the constructor has already derived
    // the account from the stored numbers.
    afterInteractions(() => requestAnimationFrame(() => this.wizard.generate()));
  }

  override render() {
    return <WizardScreen componentId={this.props.componentId} table={table} wizard={this.wizard} />;
  }
}
