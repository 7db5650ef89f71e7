/**
 * The panel in which the app asks for a secret. It moves up when the keyboard opens. A press beside it does nothing.
 */
import { createRef, type ReactNode } from 'react';
import { Animated, Keyboard, type KeyboardEvent, LayoutAnimation, Text, View } from 'react-native';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { SheetHeader } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { styles } from './styles';

export interface SecretPanelProps {
  title: string;
  /** A short text that says what the secret is for. */
  purpose: string;
  /** Called by the Cancel button. */
  onCancel: () => void;
  testID?: string;
  children?: ReactNode;
}

/** The smallest distance between the panel and the keyboard, in pixels. */
const room = 100;

export class SecretPanel extends Closable<SecretPanelProps, { offsetBottom: number }> {
  override state = { offsetBottom: 0 };
  private readonly panel = createRef<View>();
  private readonly darkness = new Animated.Value(0);

  override componentDidMount(): void {
    this.untilClosed(
      Keyboard.addListener('keyboardWillShow', this.makeRoom),
      Keyboard.addListener('keyboardWillHide', () => this.lift(0)),
    );
    Animated.timing(this.darkness, { toValue: 1, duration: 350, useNativeDriver: false }).start();
  }

  private makeRoom = ({ endCoordinates }: KeyboardEvent): void => {
    this.panel.current?.measure((_x, _y, _width, height) => {
      const free = (AppSizes.screen.height - height) / 2;
      this.lift(Math.max(0, endCoordinates.height + room - free));
    });
  };

  private lift(offsetBottom: number): void {
    LayoutAnimation.easeInEaseOut();
    this.setState({ offsetBottom });
  }

  override render() {
    const { title, purpose, onCancel, testID, children } = this.props;
    const backgroundColor = this.darkness.interpolate({
      inputRange: [0, 1],
      outputRange: StyleService.getBackdropInterpolateColor(),
    });
    return (
      <Animated.View style={[styles.backdrop, { backgroundColor }]} testID={testID}>
        <View
          aria-modal
          ref={this.panel}
          role="dialog"
          style={[styles.panel, { marginBottom: this.state.offsetBottom }]}
        >
          <SheetHeader
            button={{ label: Localize.t('global.cancel'), onPress: onCancel, testID: 'cancel-button' }}
            title={title}
          />
          <Text style={[AppStyles.pbold, styles.purpose]} testID="purpose">
            {purpose}
          </Text>
          {children}
        </View>
      </Animated.View>
    );
  }
}
