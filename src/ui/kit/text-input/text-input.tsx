/**
 * The text field of all forms. It can have a button that fills it from a QR code.
 */
import { Component, type ContextType, createRef } from 'react';
import {
  type BlurEvent,
  type FocusEvent,
  type KeyboardTypeOptions,
  type TextInput as NativeTextInput,
  Platform,
  type StyleProp,
  TextInput as TextField,
  type TextInputProps as TextFieldProps,
  type TextStyle,
  View,
  type ViewStyle,
} from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { FieldCaption } from '#/ui/kit/form-field/field-caption';
import { Icon } from '#/ui/kit/icon/icon';
import { LoadingIndicator } from '#/ui/kit/loading-indicator/loading-indicator';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';
import { scanButtonRoom, styles } from './styles';

/** All other props belong to the text field itself. If there is a `style`, it replaces the usual one. */
export interface TextInputProps extends TextFieldProps {
  containerStyle?: StyleProp<ViewStyle>;
  activeContainerStyle?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
  activeInputStyle?: StyleProp<TextStyle>;
  showScanner?: boolean;
  /** The kind of text that the scanner looks for. */
  scannerType?: string;
  /** Called with the result when the scanner has found such a text. */
  onScannerRead?: (result: never) => void;
  onScannerClose?: () => void;
  onScannerOpen?: () => void;
  /** Lets the scanner also handle texts of other kinds. */
  scannerFallback?: boolean;
  isLoading?: boolean;
}

const iosKeyboards: KeyboardTypeOptions[] = [
  'ascii-capable',
  'numbers-and-punctuation',
  'url',
  'name-phone-pad',
  'twitter',
  'web-search',
];

/** Returns `undefined` for a keyboard that the platform doesn't have. The platform then uses its default. */
export function availableKeyboard(type?: KeyboardTypeOptions): KeyboardTypeOptions | undefined {
  const isMissing = type && (Platform.OS === 'ios' ? type === 'visible-password' : iosKeyboards.includes(type));
  return isMissing ? undefined : type;
}

/** The milliseconds that a screen needs before the keyboard may open. */
const focusDelay = 100;

export class TextInput extends Component<TextInputProps, { focused: boolean }> {
  static override contextType = FieldCaption;
  declare context: ContextType<typeof FieldCaption>;
  override state = { focused: false };
  private readonly field = createRef<NativeTextInput>();

  focus(): void {
    setTimeout(() => this.field.current?.focus(), focusDelay);
  }

  blur(): void {
    setTimeout(() => this.field.current?.blur(), focusDelay);
  }

  /** Selects all text, so that the next key replaces it. */
  selectText(): void {
    this.field.current?.setSelection(0, this.props.value?.length ?? 0);
  }

  private readonly handleFocus = (event: FocusEvent) => {
    this.setState({ focused: true });
    this.props.onFocus?.(event);
  };

  private readonly handleBlur = (event: BlurEvent) => {
    this.setState({ focused: false });
    this.props.onBlur?.(event);
  };

  private readonly openScanner = () => {
    const { scannerType, onScannerRead, onScannerClose, onScannerOpen, scannerFallback } = this.props;
    onScannerOpen?.();
    Navigator.showModal(AppScreens.Modal.Scan, {
      type: scannerType,
      onRead: onScannerRead,
      onClose: onScannerClose,
      fallback: scannerFallback,
    });
  };

  override render() {
    const {
      containerStyle,
      activeContainerStyle,
      inputStyle,
      activeInputStyle,
      showScanner,
      scannerType: _type,
      onScannerRead: _read,
      onScannerClose: _close,
      onScannerOpen: _open,
      scannerFallback: _fallback,
      isLoading,
      keyboardType,
      ...field
    } = this.props;
    const { focused } = this.state;
    const { multiline, secureTextEntry } = field;

    return (
      <View style={styles.row}>
        <View
          style={[
            styles.wrapper,
            focused && styles.wrapperFocused,
            containerStyle,
            focused && activeContainerStyle,
            multiline ? styles.multiline : styles.nonMultilineContainer,
          ]}
        >
          <TextField
            accessibilityLabel={this.context}
            autoCapitalize="none"
            autoCorrect={false}
            placeholderTextColor={StyleService.value('$textSecondary')}
            style={[
              styles.input,
              multiline && styles.multilineInput,
              { paddingRight: showScanner ? scanButtonRoom : 0 },
              inputStyle,
              focused && activeInputStyle,
              !multiline && secureTextEntry && styles.nonMultilineSecureInput,
              isLoading && styles.hidden,
            ]}
            {...field}
            keyboardType={availableKeyboard(keyboardType)}
            onBlur={this.handleBlur}
            onFocus={this.handleFocus}
            ref={this.field}
          />
        </View>
        {showScanner && (
          <TouchableDebounce
            accessibilityLabel={Localize.t('global.scanAQRCode')}
            activeOpacity={0.8}
            onPress={this.openScanner}
            style={[styles.scanButton, isLoading && styles.covered]}
          >
            <Icon name="IconScan" size={25} style={styles.scanIcon} />
          </TouchableDebounce>
        )}
        {isLoading && (
          <View style={styles.loadingOverlay}>
            <LoadingIndicator style={styles.loadingIndicator} />
          </View>
        )}
      </View>
    );
  }
}
