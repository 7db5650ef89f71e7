/**
 * A field for the app's passcode, with one dot for each digit. It has its own keypad, and also takes digits from a real
 * keyboard while the keypad is in front. Without the keypad, it opens the phone's own keyboard.
 */
import { createRef } from 'react';
import {
  type NativeSyntheticEvent,
  type StyleProp,
  Text,
  TextInput,
  type TextInputKeyPressEventData,
  TouchableWithoutFeedback,
  View,
  type ViewStyle,
} from 'react-native';
import { VibrateHapticFeedback } from '#/app/dialogs';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { inLatinDigits } from '#/base/written-number';
import { KeyField } from '#/platform/key-field';
import { isViewInFront, onKeyPress } from '#/platform/key-presses';
import { onLock } from '#/platform/on-lock';
import { shape } from '#/platform/shapes';
import { Closable } from '#/ui/kit/closable';
import { LoadingIndicator } from '#/ui/kit/loading-indicator/loading-indicator';
import { BACKSPACE, Keypad } from './keypad';
import { styles } from './styles';

export interface SecurePinInputProps {
  length?: number;
  /** The question that a screen reader says. Without it, the question is the one for the passcode. */
  accessibilityLabel?: string;
  virtualKeyboard?: boolean;
  supportBiometric?: boolean;
  onBiometryPress?: () => void;
  /** Returns the digits that people have typed for this keypad before it appeared. Called once. */
  takeTyped?: () => string;
  /** Called with each complete code. */
  onInputFinish?: (code: string) => void;
  /** Called when people delete digits, because the code may have been complete. */
  onDelete?: () => void;
  /** Called with each digit that people type after a complete code. */
  onExtraDigit?: (digit: string) => void;
  /** Called when people press the return key after a complete code. It is for screens with a button to go on. */
  onSubmit?: () => void;
  /** Empties the field one second after each complete code. */
  clearOnFinish?: boolean;
  enableHapticFeedback?: boolean;
  /** Takes less height on a low screen. */
  condensed?: boolean;
  /** Shows a spinner instead of the dots. The keypad still works. */
  isLoading?: boolean;
  pinPadStyle?: StyleProp<ViewStyle>;
}

interface State {
  digits: string;
}

const REFOCUS_MS = 100;
const CLEAR_MS = 1000;
/** In milliseconds. Some keyboards report one press twice. */
const SAME_PRESS_MS = 20;

export class SecurePinInput extends Closable<SecurePinInputProps, State> {
  override state: State = { digits: '' };
  private readonly container = createRef<View>();
  private readonly field = createRef<TextInput>();
  private lastPress = 0;
  /** What people have typed since the code was complete. */
  private next = '';
  private clearing?: ReturnType<typeof setTimeout>;

  override componentDidMount(): void {
    const keyboard = onKeyPress(
      () => this.container.current,
      (key) => Boolean(this.props.virtualKeyboard) && (this.takeKey(key) || this.submit(key)),
    );
    // People who come back after the lock begin with an empty field.
    this.untilClosed(keyboard, onLock(this.clearInput), () => clearTimeout(this.clearing));
    const typed = this.props.takeTyped?.();
    if (typed && isViewInFront(this.container.current)) this.begin(inLatinDigits(typed));
  }

  /** Opens the phone's own keyboard, even if the field already has the focus. */
  focus = (): void => {
    this.field.current?.blur();
    setTimeout(() => this.field.current?.focus(), REFOCUS_MS);
  };

  blur = (): void => {
    setTimeout(() => this.field.current?.blur(), REFOCUS_MS);
  };

  /** Empties the field. If people have already begun the next code, `digits` is its beginning. */
  clearInput = (digits = ''): void => {
    clearTimeout(this.clearing);
    this.next = '';
    this.setState({ digits });
  };

  /** Empties the field for the next code, which begins with the digits that people have typed meanwhile. */
  goOn = (): void => {
    const { next } = this;
    this.clearInput();
    this.begin(next);
  };

  private begin(digits: string): void {
    this.next = digits.slice(this.length);
    if (digits) this.append(digits.slice(0, this.length));
  }

  /** Returns `true` if the key is a digit or the backspace key. */
  private takeKey = (pressed: string): boolean => {
    const key = inLatinDigits(pressed);
    if (key !== BACKSPACE && !/^\d$/.test(key)) return false;
    if (this.props.enableHapticFeedback ?? true) VibrateHapticFeedback('impactLight');

    const { digits } = this.state;
    if (key === BACKSPACE) this.delete(digits.slice(0, -1));
    else if (digits.length < this.length) this.append(digits + key);
    else {
      this.next += key;
      this.props.onExtraDigit?.(key);
    }
    return true;
  };

  private delete(digits: string): void {
    this.next = '';
    this.setState({ digits });
    this.props.onDelete?.();
  }

  private submit(key: string): boolean {
    const isAsked = key === 'Enter' && this.state.digits.length === this.length;
    if (isAsked) this.props.onSubmit?.();
    return isAsked;
  }

  private append(digits: string): void {
    this.setState({ digits });
    if (digits.length < this.length) return;

    this.blur();
    if (this.props.clearOnFinish) {
      clearTimeout(this.clearing);
      this.clearing = setTimeout(() => this.clearInput(), CLEAR_MS);
    }
    this.props.onInputFinish?.(digits);
  }

  private takeFieldKey = ({ nativeEvent, timeStamp }: NativeSyntheticEvent<TextInputKeyPressEventData>): void => {
    if (Math.abs(timeStamp - this.lastPress) < SAME_PRESS_MS) return;
    this.lastPress = timeStamp;
    this.takeKey(nativeEvent.key);
  };

  private get length(): number {
    return this.props.length ?? 6;
  }

  override render() {
    const { virtualKeyboard, supportBiometric = true, onBiometryPress, condensed, isLoading, pinPadStyle } = this.props;
    const label = this.props.accessibilityLabel ?? Localize.t('global.pleaseEnterYourPasscode');
    return (
      <TouchableWithoutFeedback accessible={false} focusable={false} onPress={this.focus} testID="pin-input-container">
        <View ref={this.container} style={styles.container}>
          <View style={styles.code}>
            <View
              accessibilityLabel={label}
              aria-valuemax={this.length}
              aria-valuemin={0}
              aria-valuenow={this.state.digits.length}
              role="meter"
              style={[styles.dots, condensed && styles.dotsCondensed]}
            >
              {isLoading ? <LoadingIndicator /> : this.renderDots()}
            </View>
            {/* Each question gets a new field, because a screen reader says nothing about a field that already has the
                focus. */}
            {virtualKeyboard ? <KeyField key={label} label={label} /> : null}
          </View>
          {/* Tells a screen reader how many digits there are. By itself, it doesn't notice pressed keys and filled
              dots. */}
          <Text aria-live="polite" style={AppStyles.unseen}>
            {this.state.digits ? `${this.state.digits.length} / ${this.length}` : ''}
          </Text>
          {virtualKeyboard ? (
            <Keypad
              onBiometryPress={supportBiometric ? () => onBiometryPress?.() : undefined}
              onClear={() => this.delete('')}
              onKey={this.takeKey}
              style={[pinPadStyle, condensed && styles.keypadCondensed]}
            />
          ) : (
            this.renderField()
          )}
        </View>
      </TouchableWithoutFeedback>
    );
  }

  private renderDots() {
    return Array.from({ length: this.length }, (_, index) => (
      <View
        // biome-ignore lint/suspicious/noArrayIndexKey: dots have no id, only a position.
        key={index}
        {...(index < this.state.digits.length ? shape.full : shape.empty)}
        style={[styles.dot, index < this.state.digits.length && styles.dotFilled]}
      />
    ));
  }

  private renderField() {
    return (
      <TextInput
        ref={this.field}
        accessibilityLabel={Localize.t('global.pleaseEnterYourPasscode')}
        autoCorrect={false}
        caretHidden
        disableFullscreenUI
        keyboardType="number-pad"
        maxLength={this.length}
        onKeyPress={this.takeFieldKey}
        returnKeyType="done"
        secureTextEntry
        spellCheck={false}
        style={AppStyles.unseen}
        testID="pin-input"
        value={this.state.digits}
      />
    );
  }
}
