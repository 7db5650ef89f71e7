/**
 * The app's own alert: a card above everything else, with an icon and one or more buttons.
 */
import { createRef } from 'react';
import { Text, View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import type { ImageName } from '#/app/theme';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize, type TranslationKey } from '#/base/localize';
import { onKeyPress } from '#/platform/key-presses';
import type { Options } from '#/platform/navigation';
import { AuthenticationService } from '#/services/authentication-service';
import { Button, Icon, OverlayCard, Spacer } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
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

export class AlertOverlay extends Closable<AlertOverlayProps> {
  static screenName = AppScreens.Overlay.Alert;
  static options: Options = { isQuestion: true };

  private readonly card = createRef<OverlayCard>();
  private readonly footer = createRef<View>();
  private isAnswered = false;

  override componentDidMount(): void {
    this.untilClosed(
      onKeyPress(
        () => this.footer.current,
        (key) => key === 'Enter' && this.answerOnly(),
      ),
    );
    // A question closes when the app locks, because unlocking the app isn't an answer. A message with one button stays,
    // so that people can read it later.
    if (this.buttons.length > 1) this.onAbort(AuthenticationService.presence, this.withdraw);
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    if (this.isAnswered) return;
    // Something more urgent has closed the alert, such as a link. The caller gets the safe answer.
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
    this.isAnswered = true;
    this.card.current?.close(() => {
      this.props.onDismissed?.();
      onPress?.();
    });
  }

  override render() {
    const { type, title, text, testID } = this.props;
    const look = looks[type] ?? success;
    return (
      <OverlayCard footer={this.renderButtons()} id={AlertOverlay.screenName} isLocked ref={this.card} testID={testID}>
        <Icon name={look.icon} size={60} style={AppStyles[`imgColor${look.color}`]} />
        <Text
          accessibilityRole="header"
          style={[AppStyles.h5, AppStyles.textCenterAligned, AppStyles[`color${look.color}`]]}
        >
          {title || Localize.t(look.title)}
        </Text>
        <Spacer size={20} />
        <Text style={[AppStyles.p, AppStyles.textCenterAligned]}>{text}</Text>
      </OverlayCard>
    );
  }

  private renderButtons() {
    const { buttons } = this;
    const isRow = buttons.reduce((length, { text }) => length + text.length, 0) < longRow;
    return (
      <View ref={this.footer} style={isRow ? styles.row : styles.column}>
        {buttons.map(({ text, onPress, light, testID }) => (
          <View key={text} style={isRow ? AppStyles.flex1 : styles.stacked}>
            <Button label={text} light={light} onPress={() => this.dismiss(onPress)} testID={testID} />
          </View>
        ))}
      </View>
    );
  }
}
