/**
 * Asks for the app's passcode before an action that only the owner may start.
 */
import { createRef } from 'react';
import { Animated, SafeAreaView, Text, View } from 'react-native';
import { AppStyles, ColorUtils, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { afterInteractions } from '#/platform/interactions';
import { OwnerCheck, SensorFailure, vibrateRefusal } from '#/screens/overlays/owner-check';
import { OwnerQuestion } from '#/screens/overlays/owner-question';
import { AuthenticationService } from '#/services/authentication-service';
import { CoreRepository } from '#/storage/repositories';
import { BlurView, Button, SecurePinInput } from '#/ui/kit';
import { styles } from './styles';

interface AuthenticateOverlayProps {
  /** A short text that says what the passcode is for. */
  purpose: string;
  /** Also offers the fingerprint or face sensor. */
  canAuthorizeBiometrics?: boolean;
  /**
   * Called with the hash of the passcode before the overlay closes. After a sensor, the hash is "" if nobody has
   * entered the passcode since the last lock. If `onSuccess` fails, the user sees the error and the overlay stays open.
   */
  onSuccess: (passcodeHash: string) => unknown;
  onDismissed?: () => void;
}

/**
 * The keypad and the sensor both go through `check`, which reports to one pair of callbacks. A
 * success is passed to the caller within `answer`, and a failure leads to a message through
 * `tell`.
 */
export class AuthenticateOverlay extends OwnerQuestion<AuthenticateOverlayProps, { isBiometricAvailable: boolean }> {
  static screenName = AppScreens.Overlay.Auth;

  protected readonly id = AuthenticateOverlay.screenName;
  override state = { isBiometricAvailable: false };
  /**
   * Must be declared before `check`, because class fields are set from top to bottom and `check`
   * takes this ref when it is created.
   */
  private readonly keypad = createRef<SecurePinInput>();
  /**
   * Read once when the overlay is created, so a change of the setting has no effect on an overlay
   * that is already open.
   */
  private readonly hapticFeedback = CoreRepository.getSettings().hapticFeedback;
  /**
   * Scale and opacity both begin at 0, so the content is invisible until `componentDidMount`
   * starts the animations.
   */
  private readonly scale = new Animated.Value(0);
  private readonly opacity = new Animated.Value(0);

  override componentDidMount(): void {
    super.componentDidMount();
    // The two run together: the opacity reaches 1 after 250 ms, while the spring settles at its
    // own pace. The native driver can animate opacity and transforms, but no layout properties
    // such as height.
    Animated.parallel([
      Animated.spring(this.scale, { toValue: 1, tension: 65, friction: 7, useNativeDriver: true }),
      Animated.timing(this.opacity, { toValue: 1, duration: 250, useNativeDriver: true }),
    ]).start();
    this.untilClosed(afterInteractions(this.setBiometricStatus));
  }

  /**
   * Without the caller's permission the state stays `false`, so the keypad offers no sensor.
   * `askForPasscode`, for example, passes `canAuthorizeBiometrics: false` and thus gets an answer
   * from the keypad alone.
   */
  private setBiometricStatus = async (): Promise<void> => {
    if (!this.props.canAuthorizeBiometrics) return;
    this.setState({ isBiometricAvailable: await AuthenticationService.isBiometricAvailable() });
  };

  private readonly check = new OwnerCheck(this.keypad, {
    onSuccess: ({ encryptionKey }) => this.answer(() => this.props.onSuccess(encryptionKey)),
    // Sensor failures are handled apart from the rest: they cause no vibration here, and one
    // without a message shows nothing.
    onFailure: (failure) => {
      if (failure instanceof SensorFailure) {
        // A failure can mean that the sensor is no longer usable, so its availability is read
        // again and the keypad's sensor key follows it.
        this.setBiometricStatus();
        if (failure.message) this.tell(failure.message);
        return;
      }
      vibrateRefusal();
      this.tell(String(failure));
    },
  });

  override render() {
    const isDark = StyleService.isDarkMode();
    // The blurred screen alone would make the digits hard to read.
    const veil = { backgroundColor: ColorUtils.HexToRgbA(StyleService.value('$background'), 0.85) };
    // The veil is outside the animated view, so it covers the screen at once while the content
    // grows in. The keypad's label repeats the purpose, so that people who reach it with a screen
    // reader hear what the passcode is for.
    return (
      <BlurView blurAmount={20} blurType={isDark ? 'dark' : 'light'} style={AppStyles.flex1} testID="auth-overlay">
        <View style={[AppStyles.flex1, veil]}>
          <Animated.View style={[AppStyles.flex1, { opacity: this.opacity, transform: [{ scale: this.scale }] }]}>
            <SafeAreaView aria-modal role="dialog" style={styles.container}>
              <View style={styles.texts}>
                <Text accessibilityRole="header" style={AppStyles.h5}>
                  {Localize.t('global.authenticate')}
                </Text>
                <Text style={[AppStyles.pbold, AppStyles.textCenterAligned]} testID="purpose">
                  {this.props.purpose}
                </Text>
                <Text style={[AppStyles.p, styles.explanation]}>{Localize.t('global.pleaseEnterYourPasscode')}</Text>
              </View>
              <SecurePinInput
                accessibilityLabel={`${this.props.purpose}. ${Localize.t('global.pleaseEnterYourPasscode')}`}
                enableHapticFeedback={this.hapticFeedback}
                length={6}
                onBiometryPress={() => this.check.askSensor(Localize.t('global.authenticate'))}
                onInputFinish={this.check.takePasscode}
                ref={this.keypad}
                supportBiometric={this.state.isBiometricAvailable}
                virtualKeyboard
              />
              <Button
                label={Localize.t('global.cancel')}
                light
                onPress={this.dismiss}
                roundedSmall
                testID="cancel-button"
              />
            </SafeAreaView>
          </Animated.View>
        </View>
      </BlurView>
    );
  }
}
