/**
 * The app's own alert: a card above everything else, with an icon and one or more buttons.
 */
import { Component, createRef } from 'react';
import { Animated, ScrollView, Text, View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import type { ImageName } from '#/app/theme';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize, type TranslationKey } from '#/base/localize';
import { onBackKey } from '#/platform/back-key';
import { onKeyPress } from '#/platform/key-presses';
import type { Options } from '#/platform/navigation';
import { AuthenticationService } from '#/services/authentication-service';
import { Button, Icon, Spacer } from '#/ui/kit';
import { styles } from './styles';

export interface AlertButton {
  text: string;
  /** Called after the alert has closed, so it may open another one. */
  onPress?: () => void;
  light?: boolean;
  /** What the button means to the caller. Both types close the alert. */
  type?: 'dismiss' | 'continue';
  testID?: string;
}

export interface AlertOverlayProps {
  type: 'error' | 'info' | 'warning' | 'success';
  title?: string;
  text: string;
  buttons?: AlertButton[];
  testID?: string;
  onDismissed?: () => void;
}

interface Look {
  icon: ImageName;
  color: 'Red' | 'Blue' | 'Orange' | 'Green';
  title: TranslationKey;
}

const success: Look = { icon: 'IconCheck', color: 'Green', title: 'global.success' };
const looks: Record<string, Look> = {
  error: { icon: 'IconInfo', color: 'Red', title: 'global.error' },
  info: { icon: 'IconInfo', color: 'Blue', title: 'global.info' },
  warning: { icon: 'IconInfo', color: 'Orange', title: 'global.warning' },
  success,
};

/** The buttons stand side by side if their labels have fewer characters than this in total. */
const longRow = 15;

export class AlertOverlay extends Component<AlertOverlayProps & { componentId: string }> {
  static screenName = AppScreens.Overlay.Alert;
  static options: Options = { isQuestion: true };

  private readonly scale = new Animated.Value(0);
  private readonly opacity = new Animated.Value(1);
  private readonly darkness = new Animated.Value(0);
  private readonly card = createRef<View>();
  private backKey?: { remove(): void };
  private returnKey?: { remove(): void };
  private isClosing = false;
  private readonly presence = AuthenticationService.presence;

  override componentDidMount(): void {
    this.backKey = onBackKey(this.props.componentId, () => true);
    // A question closes when the app locks, because unlocking the app isn't an answer. A message with one button stays,
    // so that people can read it later.
    if (this.buttons.length > 1) this.presence.addEventListener('abort', this.withdraw);
    this.returnKey = onKeyPress(
      () => this.card.current,
      (key) => key === 'Enter' && this.answerOnly(),
    );
    Animated.parallel([
      Animated.spring(this.scale, { toValue: 1, tension: 65, friction: 7, velocity: 0, useNativeDriver: true }),
      Animated.timing(this.darkness, { toValue: 1, duration: 350, useNativeDriver: false }),
    ]).start();
  }

  override componentWillUnmount(): void {
    this.backKey?.remove();
    this.returnKey?.remove();
    this.presence.removeEventListener('abort', this.withdraw);
    if (this.isClosing) return;
    // Something more urgent has closed the alert, such as a link. The caller gets the safe answer.
    this.isClosing = true;
    this.props.onDismissed?.();
    this.props.buttons?.find(({ type }) => type === 'dismiss')?.onPress?.();
  }

  private readonly withdraw = (): void => void Navigator.dismissOverlay(AlertOverlay.screenName);

  private get buttons(): AlertButton[] {
    return this.props.buttons ?? [{ text: Localize.t('global.back'), light: true, testID: 'back-button' }];
  }

  /** If there is only one button, the return key presses it, even without the focus. */
  private answerOnly(): boolean {
    const [only, other] = this.buttons;
    if (other) return false;
    this.dismiss(only?.onPress);
    return true;
  }

  private dismiss(onPress?: () => void): void {
    if (this.isClosing) return;
    this.isClosing = true;
    Animated.parallel([
      Animated.timing(this.opacity, { toValue: 0, duration: 200, useNativeDriver: true }),
      Animated.timing(this.darkness, { toValue: 0, duration: 200, useNativeDriver: false }),
    ]).start(() => {
      // Closes the alert by its id, because another overlay may be above it now.
      Navigator.dismissOverlay(AlertOverlay.screenName);
      this.props.onDismissed?.();
      onPress?.();
    });
  }

  override render() {
    const { type, title, text, testID } = this.props;
    const look = looks[type] ?? success;
    const backgroundColor = this.darkness.interpolate({
      inputRange: [0, 1],
      outputRange: ['rgba(0,0,0,0)', 'rgba(0,0,0,0.7)'],
    });
    return (
      <Animated.View style={[styles.backdrop, { backgroundColor }]} testID={testID}>
        <Animated.View
          aria-modal
          ref={this.card}
          role="dialog"
          style={[styles.card, { opacity: this.opacity, transform: [{ scale: this.scale }] }]}
        >
          <Icon name={look.icon} size={60} style={AppStyles[`imgColor${look.color}`]} />
          <Text
            accessibilityRole="header"
            style={[AppStyles.h5, AppStyles.textCenterAligned, AppStyles[`color${look.color}`]]}
          >
            {title || Localize.t(look.title)}
          </Text>
          <Spacer size={20} />
          <ScrollView style={styles.message}>
            <Text style={[AppStyles.p, AppStyles.textCenterAligned]}>{text}</Text>
          </ScrollView>
          {this.renderButtons()}
        </Animated.View>
      </Animated.View>
    );
  }

  private renderButtons() {
    const { buttons } = this;
    const isRow = buttons.reduce((length, { text }) => length + text.length, 0) < longRow;
    return (
      <View style={isRow ? styles.row : styles.column}>
        {buttons.map(({ text, onPress, light, testID }) => (
          <View key={text} style={isRow ? AppStyles.flex1 : styles.stacked}>
            <Button label={text} light={light} onPress={() => this.dismiss(onPress)} testID={testID} />
          </View>
        ))}
      </View>
    );
  }
}
