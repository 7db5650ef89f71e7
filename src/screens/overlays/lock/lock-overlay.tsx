/**
 * Covers the whole app while it is locked, until the user enters the passcode or the sensor recognises the user.
 */

import { createRef } from 'react';
import { Image, Keyboard, SafeAreaView, Text, View } from 'react-native';
import { Prompt, VibrateHapticFeedback } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppService, AppStateStatus } from '#/app/state/app-service';
import { AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { describeFailure } from '#/base/failure';
import { listen } from '#/base/listen';
import { Localize } from '#/base/localize';
import { afterInteractions } from '#/platform/interactions';
import type { Options } from '#/platform/navigation';
import { messageOfBiometricFailure } from '#/screens/overlays/biometric-failure';
import { AuthenticationService } from '#/services/authentication-service';
import { CoreRepository } from '#/storage/repositories';
import { SecurePinInput } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { styles } from './styles';

interface State {
  isBiometricAvailable: boolean;
  error: string;
}

/**
 * The keypad and the sensor are two independent ways to the same `onUnlock`. Either can succeed
 * while the other is still waiting, so code that runs after an `await` can't assume that the
 * overlay is still open.
 */
export class LockOverlay extends Closable<{ onUnlock?: () => void }, State> {
  static screenName = AppScreens.Overlay.Lock;
  /**
   * A function and not a plain object, so that the status bar follows the theme at the time the
   * options are asked for, not the one when the module was loaded.
   */
  static options = (): Options => ({
    statusBar: { style: StyleService.isDarkMode() ? 'light' : 'dark' },
    overlay: { layer: 'lock' },
  });

  override state = { isBiometricAvailable: false, error: '' };
  private readonly pinInput = createRef<SecurePinInput>();
  private readonly hapticFeedback = CoreRepository.getSettings().hapticFeedback;
  /** `true` if the sensor must be asked as soon as the app is in front again. */
  private pendingBiometricAuthentication = false;

  override componentDidMount(): void {
    // The order matters: `startAuthentication` does nothing while `isBiometricAvailable` is
    // `false`, which is its first value. Started before the check, the sensor would never be asked
    // here.
    const opening = afterInteractions(async () => {
      Keyboard.dismiss();
      await this.setBiometricStatus();
      this.startAuthentication();
    });
    this.untilClosed(opening, listen(AppService, 'appStateChange', this.onAppStateChange));
  }

  onAppStateChange = (state: AppStateStatus): void => {
    // The app may become active many times while it is locked. Only a request that had to be put
    // off leads to a prompt.
    if (!this.pendingBiometricAuthentication || state !== AppStateStatus.Active) return;
    // Cleared before the sensor is asked, because a prompt can itself make the app inactive for a
    // moment. The return from it would otherwise start another one.
    this.pendingBiometricAuthentication = false;
    this.startAuthentication();
  };

  /** Never resolves if the passcode has opened the lock meanwhile. So nobody is asked for a fingerprint then. */
  setBiometricStatus = async (): Promise<void> => {
    const isBiometricAvailable = await AuthenticationService.isBiometricAvailable();
    // Waits until React has applied the state, because `startAuthentication` reads it straight
    // afterwards.
    await new Promise<void>((resolve) => this.setState({ isBiometricAvailable }, resolve));
  };

  /**
   * Without a sensor, the keypad is the only way in. With one, the prompt comes at once if the app
   * is in front, or else is left to `onAppStateChange`.
   */
  startAuthentication = (): void => {
    if (!this.state.isBiometricAvailable) return;
    if (AppService.currentAppState === AppStateStatus.Active) this.requestBiometricAuthenticate(true);
    else this.pendingBiometricAuthentication = true;
  };

  onPasscodeEntered = async (passcode: string): Promise<void> => {
    // Screen readers only read the same message again if it was removed before.
    this.setState({ error: '' });
    try {
      // A wrong passcode arrives here as an exception, so `onUnlock` runs only after the check has
      // succeeded.
      await AuthenticationService.authenticatePasscode(passcode);
      this.onUnlock();
    } catch (failure) {
      // After a refusal the overlay stays: the phone vibrates if the setting allows it, the reason
      // appears above the keypad, and `goOn` is called on the keypad for the next attempt.
      if (this.hapticFeedback) VibrateHapticFeedback('notificationError');
      this.setState({ error: describeFailure(failure) });
      this.pinInput.current?.goOn();
    }
  };

  /** `silent` hides errors. Use it if the app asks by itself, because people can still use the keypad. */
  requestBiometricAuthenticate = async (silent = false): Promise<void> => {
    try {
      await AuthenticationService.authenticateBiometrics(Localize.t('global.unlock'));
      this.onUnlock();
    } catch (failure) {
      // The failure may have changed whether the sensor can be used. The wait also ends the method
      // here if the passcode has closed the overlay meanwhile, so no error appears over the
      // unlocked app.
      await this.setBiometricStatus();
      const message = messageOfBiometricFailure(failure);
      // There is no message if the user has cancelled the prompt. The alert names the same layer
      // as this overlay, which covers the rest of the app.
      if (message && !silent) Prompt(Localize.t('global.error'), message, [], { layer: 'lock' });
    }
  };

  /**
   * Asks for the overlay to be dismissed before telling the caller, but doesn't wait until that is
   * done.
   */
  onUnlock = (): void => {
    Navigator.dismissOverlay(LockOverlay.screenName);
    this.props.onUnlock?.();
  };

  override render() {
    // The error text is rendered even when it is empty, because screen readers announce changes in
    // a live region that already exists. The sensor key calls `requestBiometricAuthenticate`
    // without arguments, so its errors are shown, unlike those of the automatic request.
    return (
      <SafeAreaView aria-modal role="dialog" style={styles.container} testID="lock-overlay">
        <View style={styles.top}>
          <Image source={StyleService.getImage('KelvoLogo')} style={styles.logo} />
          <Text accessibilityRole="header" style={[AppStyles.p, AppStyles.bold, AppStyles.textCenterAligned]}>
            {Localize.t('global.pleaseEnterYourPasscode')}
          </Text>
        </View>
        <Text accessibilityRole="alert" aria-live="assertive" style={styles.error} testID="lock-error">
          {this.state.error}
        </Text>
        <SecurePinInput
          ref={this.pinInput}
          enableHapticFeedback={this.hapticFeedback}
          length={6}
          onBiometryPress={() => this.requestBiometricAuthenticate()}
          onInputFinish={this.onPasscodeEntered}
          supportBiometric={this.state.isBiometricAvailable}
          virtualKeyboard
        />
      </SafeAreaView>
    );
  }
}
