/**
 * A search field that stores its own text.
 */
import { Component, createRef } from 'react';
import { Animated, type StyleProp, TextInput as TextField, type TextStyle, View, type ViewStyle } from 'react-native';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { shape } from '#/platform/shapes';
import { Icon } from '#/ui/kit/icon/icon';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';
import { styles } from './styles';

/**
 * The text can't be set through these props. An owner hears of it through `onChangeText` and can
 * empty it with `clearText`.
 */
export interface SearchBarProps {
  /**
   * Also sets the corners, which have a quarter of it as their radius: 40 gives 10.
   */
  height?: number;
  placeholder?: string;
  iconSize?: number;
  iconStyle?: StyleProp<ViewStyle>;
  border?: boolean;
  /**
   * When people see the button that clears the field: `typing` while there is text, `focus` while the field has the
   * focus.
   */
  clearButtonVisibility?: 'typing' | 'focus' | 'always' | 'never';
  /**
   * Also called with an empty text when the field is cleared, by the button or by `clearText`.
   */
  onChangeText?: (text: string) => void;
  onFocus?: () => void;
  onBlur?: () => void;
  /** Called after `onChangeText`. */
  onClearButtonPress?: () => void;
  containerStyle?: StyleProp<ViewStyle>;
  inputStyle?: StyleProp<TextStyle>;
}

/**
 * Worked out once, when the module loads, so it doesn't follow a later change of the screen size.
 */
const usualHeight = AppSizes.heightPercentageToDP(5.5);

interface State {
  value: string;
  focused: boolean;
  /**
   * Tells whether the button is mounted, not whether it is wanted: it stays `true` until the
   * button has faded out.
   */
  isClearButtonVisible: boolean;
}

/**
 * Typing, clearing and changes of focus each update the state, tell the owner, and report an
 * occasion to `showClearButton`, which decides whether that occasion matters.
 */
export class SearchBar extends Component<SearchBarProps, State> {
  private readonly field = createRef<TextField>();
  /**
   * Kept outside the state, so that a fade needs no render for each step.
   */
  private readonly clearButtonOpacity: Animated.Value;

  constructor(props: SearchBarProps) {
    super(props);
    // Only `always` starts with the button. `typing` and `focus` start without text or focus, so
    // their button first has to fade in.
    const isClearButtonVisible = props.clearButtonVisibility === 'always';
    this.state = { value: '', focused: false, isClearButtonVisible };
    this.clearButtonOpacity = new Animated.Value(isClearButtonVisible ? 1 : 0);
  }

  focus(): void {
    this.field.current?.focus();
  }

  blur(): void {
    this.field.current?.blur();
  }

  /**
   * Goes the same way as typing, so the owner is told and the button fades out in `typing` mode.
   */
  clearText(): void {
    this.changeText('');
  }

  private readonly changeText = (value: string) => {
    this.setState({ value });
    // Gets the text as an argument, because `state.value` may still hold the old text at this
    // point.
    this.props.onChangeText?.(value);
    this.showClearButton('typing', value !== '');
  };

  private readonly handleFocus = () => {
    this.setState({ focused: true });
    this.showClearButton('focus', true);
    this.props.onFocus?.();
  };

  private readonly handleBlur = () => {
    this.setState({ focused: false });
    this.showClearButton('focus', false);
    this.props.onBlur?.();
  };

  /**
   * In `focus` mode the button stays after this, because an empty text matters only in `typing`
   * mode.
   */
  private readonly pressClear = () => {
    this.clearText();
    this.props.onClearButtonPress?.();
  };

  private showClearButton(occasion: 'typing' | 'focus', show: boolean): void {
    // `always` and `never` match no occasion, so in these modes the button stays as the
    // constructor set it.
    if (occasion !== (this.props.clearButtonVisibility ?? 'typing')) return;
    // The button has to be mounted before it can fade in. Hiding goes the other way round: it
    // fades first and is unmounted at the end.
    if (show) this.setState({ isClearButtonVisible: true });
    // A new fade on the same value stops the running one and goes on from the opacity reached so
    // far. If people clear the text and type again 100 ms later, the button turns back halfway and
    // stays mounted.
    Animated.timing(this.clearButtonOpacity, {
      toValue: show ? 1 : 0,
      duration: 300,
      useNativeDriver: true,
    }).start(({ finished }) => {
      // If another fade has started in the meantime, this one doesn't hide the button.
      if (finished && !show) this.setState({ isClearButtonVisible: false });
    });
  }

  override render() {
    const { height = usualHeight, border = false, placeholder = 'Please type ...', ...props } = this.props;
    return (
      <View
        {...shape.empty}
        style={[
          styles.searchContainer,
          { height, borderRadius: height / 4 },
          border && styles.searchContainerBorder,
          this.state.focused && styles.searchContainerFocused,
          props.containerStyle,
        ]}
      >
        <View style={[styles.searchIcon, props.iconStyle]}>
          <Icon name="IconSearch" size={props.iconSize ?? 20} style={AppStyles.imgColorPrimary} />
        </View>
        <TextField
          autoCapitalize="none"
          autoCorrect={false}
          onBlur={this.handleBlur}
          onChangeText={this.changeText}
          onFocus={this.handleFocus}
          placeholder={placeholder}
          placeholderTextColor={StyleService.value('$textSecondary')}
          ref={this.field}
          style={[styles.searchInput, { height }, props.inputStyle]}
          value={this.state.value}
        />
        {this.state.isClearButtonVisible && (
          <Animated.View style={[styles.searchClear, { opacity: this.clearButtonOpacity }]}>
            <TouchableDebounce
              accessibilityLabel={Localize.t('global.clearSearch')}
              activeOpacity={1}
              // A button that disappears when the field loses the focus must not take the focus, because the focus
              // would disappear with it.
              focusable={props.clearButtonVisibility !== 'focus'}
              keepsFocus
              onPress={this.pressClear}
              style={styles.searchClear}
            >
              <Icon name="IconX" size={20} style={AppStyles.imgColorPrimary} />
            </TouchableDebounce>
          </Animated.View>
        )}
      </View>
    );
  }
}
