/**
 * A field for a code, with one box for each digit. A hidden text field opens the phone's own number keyboard.
 */
import { Component, createRef } from 'react';
import { Text, TextInput, View } from 'react-native';
import { Localize } from '#/base/localize';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';
import { isStrong } from './pin-strength';
import { styles } from './styles';

export interface PinInputProps {
  codeLength?: number;
  autoFocus?: boolean;
  /** Also tells `onFinish` whether the code is hard to guess. */
  checkStrength?: boolean;
  /** Called with each new code, before the boxes show it. */
  onEdit?: (code: string) => void;
  onFinish?: (code: string, isStrong?: boolean) => void;
}

interface State {
  code: string;
}

const REFOCUS_MS = 100;

export class PinInput extends Component<PinInputProps, State> {
  override state: State = { code: '' };
  private readonly field = createRef<TextInput>();

  /** Opens the keyboard, even if the field already has the focus. */
  focus = (): void => {
    this.field.current?.blur();
    setTimeout(() => this.field.current?.focus(), REFOCUS_MS);
  };

  blur = (): void => {
    setTimeout(() => this.field.current?.blur(), REFOCUS_MS);
  };

  clean = (): void => this.setState({ code: '' });

  /** Takes the text from the hidden field. That field has no `maxLength`, which would cut off a pasted "12 34". */
  private take = (text: string): void => {
    const code = text.replace(/\D/g, '');
    if (text === this.state.code || code.length > this.length) return;

    this.props.onEdit?.(code);
    this.setState({ code });
    if (code.length < this.length) return;
    this.field.current?.blur();
    this.props.onFinish?.(code, this.props.checkStrength ? isStrong(code) : undefined);
  };

  private get length(): number {
    return this.props.codeLength ?? 4;
  }

  override render() {
    const { code } = this.state;
    return (
      <View style={styles.container}>
        {Array.from({ length: this.length }, (_, index) => (
          <TouchableDebounce
            // biome-ignore lint/suspicious/noArrayIndexKey: boxes have no id, only a position.
            key={index}
            activeOpacity={0.8}
            aria-hidden
            focusable={false}
            onPress={this.focus}
            style={[styles.box, index === code.length && styles.boxActive]}
          >
            <Text adjustsFontSizeToFit numberOfLines={1} style={styles.digit}>
              {index < code.length ? '•' : ''}
            </Text>
          </TouchableDebounce>
        ))}
        <TextInput
          ref={this.field}
          accessibilityLabel={Localize.t('global.passcode')}
          autoCorrect={false}
          autoFocus={this.props.autoFocus ?? true}
          caretHidden
          disableFullscreenUI
          keyboardType="number-pad"
          onChangeText={this.take}
          returnKeyType="done"
          secureTextEntry
          spellCheck={false}
          style={styles.hiddenField}
          testID="pin-input"
          value={code}
        />
      </View>
    );
  }
}
