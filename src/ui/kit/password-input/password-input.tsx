/**
 * A field for a passphrase. The text is hidden until people press the eye. For a new passphrase, the field also shows
 * how strong it is.
 */
import { createRef } from 'react';
import { type StyleProp, TextInput, type TextStyle, View, type ViewStyle } from 'react-native';
import { StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { afterInteractions } from '#/platform/interactions';
import { asFirst } from '#/platform/navigation/elements';
import { onLock } from '#/platform/on-lock';
import { Closable } from '#/ui/kit/closable';
import { Icon } from '#/ui/kit/icon/icon';
import { availableKeyboard } from '#/ui/kit/text-input/text-input';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';
import { isSufficient, scorePassword } from './password-score';
import { StrengthBar } from './strength-bar';
import { styles } from './styles';

export interface PasswordInputProps {
  /** Rates the strength of the text. Only a strong text is then valid. */
  validate?: boolean;
  minLength?: number;
  onChange?: (text: string, isValid: boolean) => void;
  /** Called when people press the return key. */
  onSubmit?: () => void;
  editable?: boolean;
  autoFocus?: boolean;
  /**
   * Empties the field when the app locks. The passphrase opens a vault, and somebody who only knows the passcode of the
   * app must not find it.
   */
  isForgottenByLock?: boolean;
  placeholder?: string;
  selectTextOnFocus?: boolean;
  testID?: string;
  inputWrapperStyle?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
}

interface State {
  isFocused: boolean;
  isHidden: boolean;
  score: number;
}

export class PasswordInput extends Closable<PasswordInputProps, State> {
  override state: State = { isFocused: false, isHidden: true, score: 0 };
  private readonly field = createRef<TextInput>();
  private length = 0;

  override componentDidMount(): void {
    if (this.props.autoFocus) this.focus();
    if (this.props.isForgottenByLock) this.untilClosed(onLock(this.forget));
  }

  focus = (): void => {
    afterInteractions(() => this.field.current?.focus());
  };

  /** Gives the field the focus for another try. The next key replaces the whole text, because people can't see it. */
  retry = (): void => {
    afterInteractions(() => {
      this.field.current?.focus();
      this.field.current?.setSelection(0, this.length);
    });
  };

  blur = (): void => {
    afterInteractions(() => this.field.current?.blur());
  };

  private forget = (): void => {
    this.field.current?.clear();
    this.setState({ isHidden: true });
    this.take('');
  };

  private take = (text: string): void => {
    const { validate, minLength = 6, onChange } = this.props;
    this.length = text.length;
    const score = validate ? scorePassword(text, minLength) : 0;
    this.setState({ score });
    onChange?.(text, !validate || isSufficient(score));
  };

  override render() {
    const { isFocused, isHidden, score } = this.state;
    const { validate, editable = true, placeholder, selectTextOnFocus, testID } = this.props;
    return (
      <View style={styles.container}>
        <View style={[styles.row, isFocused && styles.rowFocused, this.props.inputWrapperStyle]}>
          <TextInput
            {...asFirst()}
            ref={this.field}
            accessibilityLabel={placeholder ?? Localize.t('global.password')}
            autoCapitalize="none"
            autoCorrect={false}
            editable={editable}
            // This keyboard doesn't learn what people type.
            keyboardType={isHidden ? 'default' : availableKeyboard('visible-password')}
            onBlur={() => this.setState({ isFocused: false })}
            onChangeText={this.take}
            onFocus={() => this.setState({ isFocused: true })}
            onSubmitEditing={this.props.onSubmit}
            placeholder={placeholder}
            placeholderTextColor={StyleService.value('$textSecondary')}
            secureTextEntry={isHidden}
            selectTextOnFocus={selectTextOnFocus}
            style={[styles.input, this.props.inputStyle]}
            testID={testID}
          />
          <TouchableDebounce
            accessibilityLabel={Localize.t('global.showPassword')}
            accessibilityRole="switch"
            aria-checked={!isHidden}
            disabled={!editable}
            keepsFocus
            onPress={() => this.setState({ isHidden: !isHidden })}
            style={styles.toggle}
          >
            <Icon
              name={isHidden ? 'IconEye' : 'IconEyeOff'}
              size={22}
              style={editable ? styles.icon : styles.iconDisabled}
            />
          </TouchableDebounce>
        </View>
        {validate ? <StrengthBar score={score} /> : null}
      </View>
    );
  }
}
