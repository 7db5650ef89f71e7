/**
 * Asks for a fingerprint or face where the phone can take one, else for the app's passcode.
 */

import { Component, createRef } from 'react';
import { Text } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { AppStyles } from '#/app/theme';
import { describeFailure } from '#/base/failure';
import { Localize } from '#/base/localize';
import { SecretPanel } from '#/screens/components/secret-panel/secret-panel';
import { OwnerCheck, SensorFailure } from '#/screens/overlays/owner-check';
import { AuthenticationService, WrongPasscode } from '#/services/authentication-service';
import { AuthMethods } from '#/services/signing/signature';
import { CoreRepository } from '#/storage/repositories';
import { SecurePinInput } from '#/ui/kit';
import { type Methods, MethodsContext } from './methods-context';
import { styles } from './styles';

interface State {
  /** Nothing is drawn until it is known, nor while the sensor's own prompt is up at the start. */
  isPanelShown: boolean;
  isBiometricAvailable: boolean;
}

export class PasscodeMethod extends Component<object, State> {
  static override contextType = MethodsContext;
  declare context: Methods;

  override state = { isPanelShown: false, isBiometricAvailable: false };
  private readonly keypad = createRef<SecurePinInput>();
  private readonly hapticFeedback = CoreRepository.getSettings().hapticFeedback;

  override async componentDidMount(): Promise<void> {
    const isBiometricAvailable = await this.canSensorSign();
    this.setState({ isBiometricAvailable, isPanelShown: !isBiometricAvailable });
    if (isBiometricAvailable) await this.askSensor();
  }

  /** A sensor recognises the owner, but only the passcode gives the key, once after each time that the app was locked. */
  private async canSensorSign(): Promise<boolean> {
    return Boolean(CoreRepository.getSettings().passcode) && (await AuthenticationService.isBiometricAvailable());
  }

  private readonly check = new OwnerCheck(this.keypad, {
    onSuccess: async ({ method, encryptionKey }) => {
      const isOver = await this.context.sign(method, { encryptionKey });
      this.keypad.current?.clearInput();
      // Before the first prompt of the sensor there was none.
      if (!isOver) this.setState({ isPanelShown: true });
    },
    onFailure: (failure) => {
      if (failure instanceof SensorFailure) void this.showPanel(failure.message);
      else if (failure instanceof WrongPasscode) this.context.onInvalidAuth(AuthMethods.PIN);
      else this.tell(describeFailure(failure));
    },
  });

  private askSensor = (): Promise<void> => this.check.askSensor(Localize.t('global.signingTheTransaction'));

  /** Nobody has asked for the first prompt, so nobody is told that it has failed. */
  private async showPanel(message: string): Promise<void> {
    if (this.state.isPanelShown && message) this.tell(message);
    this.setState({ isPanelShown: true, isBiometricAvailable: await this.canSensorSign() });
  }

  private tell(message: string): void {
    Prompt(Localize.t('global.error'), message, [], { until: AuthenticationService.presence });
  }

  override render() {
    const { isPanelShown, isBiometricAvailable } = this.state;
    // What follows the sensor can take a while, and be called off.
    if (!isPanelShown && !this.context.isSigning) return null;
    return (
      <SecretPanel
        onCancel={this.context.dismiss}
        purpose={this.context.purpose}
        testID="passcode-method"
        title={Localize.t('global.signing')}
      >
        <Text style={[AppStyles.p, styles.question]}>{Localize.t('global.pleaseEnterYourPasscode')}</Text>
        <SecurePinInput
          accessibilityLabel={`${this.context.purpose}. ${Localize.t('global.pleaseEnterYourPasscode')}`}
          enableHapticFeedback={this.hapticFeedback}
          isLoading={this.context.isSigning}
          length={6}
          onBiometryPress={this.askSensor}
          onInputFinish={this.check.takePasscode}
          ref={this.keypad}
          supportBiometric={isBiometricAvailable}
          virtualKeyboard
        />
      </SecretPanel>
    );
  }
}
