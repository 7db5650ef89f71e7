/**
 * Asks for a fingerprint or face if the phone can check it, and otherwise for the app's passcode.
 */

import { Component, createRef } from 'react';
import { Text } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { AppStyles } from '#/app/theme';
import { describeFailure } from '#/base/failure';
import { Localize } from '#/base/localize';
import { takeEarlyDigits } from '#/platform/navigation/stray-keys';
import { SecretPanel } from '#/screens/components/secret-panel/secret-panel';
import { OwnerCheck, SensorFailure } from '#/screens/overlays/owner-check';
import { AuthenticationService, WrongPasscode } from '#/services/authentication-service';
import { AuthMethods } from '#/services/signing/signature';
import { CoreRepository } from '#/storage/repositories';
import { SecurePinInput } from '#/ui/kit';
import { type Methods, MethodsContext } from './methods-context';
import { styles } from './styles';

interface State {
  /** `false` until the app knows whether the sensor can be used, and while the first prompt of the sensor is open. */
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

  /**
   * The sensor only recognises the owner. The key comes from the passcode, which people must enter once after each
   * lock.
   */
  private async canSensorSign(): Promise<boolean> {
    return Boolean(CoreRepository.getSettings().passcode) && (await AuthenticationService.isBiometricAvailable());
  }

  private readonly check = new OwnerCheck(this.keypad, {
    onSuccess: async ({ method, encryptionKey }) => {
      const isOver = await this.context.sign(method, { encryptionKey });
      this.keypad.current?.clearInput();
      // While the first prompt of the sensor was open, there was no panel.
      if (!isOver) this.setState({ isPanelShown: true });
    },
    onFailure: (failure) => {
      if (failure instanceof SensorFailure) void this.showPanel(failure.message);
      else if (failure instanceof WrongPasscode) this.context.onInvalidAuth(AuthMethods.PIN);
      else this.tell(describeFailure(failure));
    },
  });

  private askSensor = (): Promise<void> => this.check.askSensor(Localize.t('global.signingTheTransaction'));

  /** The app opens the first prompt by itself, so people get no message if that one fails. */
  private async showPanel(message: string): Promise<void> {
    if (this.state.isPanelShown && message) this.tell(message);
    this.setState({ isPanelShown: true, isBiometricAvailable: await this.canSensorSign() });
  }

  private tell(message: string): void {
    Prompt(Localize.t('global.error'), message, [], { until: AuthenticationService.presence });
  }

  override render() {
    const { isPanelShown, isBiometricAvailable } = this.state;
    // Signing may take a while after the sensor was used. The panel lets people cancel it.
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
          takeTyped={takeEarlyDigits}
          virtualKeyboard
        />
      </SecretPanel>
    );
  }
}
