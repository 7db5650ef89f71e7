/**
 * Covers the app during a task that must not be interrupted, such as changing the keys of vaults.
 */
import { createRef } from 'react';
import { Animated, Text } from 'react-native';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { afterInteractions } from '#/platform/interactions';
import { BlurView, Icon, LoadingIndicator, OverlayCard, Spacer } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';

interface CriticalProcessingOverlayProps {
  title: string;
  task: () => Promise<unknown>;
  /** One of these is called after the overlay has closed. */
  onSuccess?: () => void;
  onError?: (reason: unknown) => void;
  testID?: string;
}

/** Milliseconds before the task begins, so that people can read what will happen. */
const PREPARATION = 1500;
/** Milliseconds after which people may think that the task has stopped. A text then says that it is still running. */
const LONG = 5000;
const PULSE = 1200;

export class CriticalProcessingOverlay extends Closable<CriticalProcessingOverlayProps> {
  static screenName = AppScreens.Overlay.CriticalProcessing;

  private readonly card = createRef<OverlayCard>();
  private readonly notice = new Animated.Value(0);
  private readonly pulse = Animated.loop(
    Animated.sequence(
      [1, 0].map((toValue) =>
        Animated.timing(this.notice, { toValue, duration: PULSE, isInteraction: false, useNativeDriver: true }),
      ),
    ),
  );

  override componentDidMount(): void {
    const longTask = setTimeout(() => this.pulse.start(), LONG);
    this.untilClosed(
      () => clearTimeout(longTask),
      () => this.pulse.stop(),
    );
    afterInteractions(() => setTimeout(this.run, PREPARATION));
  }

  private run = async (): Promise<void> => {
    const { task, onSuccess, onError } = this.props;
    try {
      await task();
    } catch (reason) {
      return this.leave(() => onError?.(reason));
    }
    this.leave(() => onSuccess?.());
  };

  private leave(tell: () => void): void {
    // The caller must get an answer, even if the overlay is gone already.
    if (this.card.current) this.card.current.close((gone) => gone.then(tell));
    else tell();
  }

  override render() {
    const { title, testID } = this.props;
    return (
      <BlurView blurAmount={10} blurType="dark" style={AppStyles.flex1}>
        <OverlayCard darkness={0} id={CriticalProcessingOverlay.screenName} isLocked ref={this.card} testID={testID}>
          <Icon name="IconAlertTriangle" size={60} style={AppStyles.imgColorOrange} />
          <Text accessibilityRole="header" style={[AppStyles.h5, AppStyles.textCenterAligned]}>
            {title}
          </Text>
          <Animated.Text style={[AppStyles.subtext, AppStyles.textCenterAligned, { opacity: this.notice }]}>
            {Localize.t('global.stillWorkingOnIt')}
          </Animated.Text>
          <Spacer size={30} />
          <LoadingIndicator size="large" />
          <Spacer size={30} />
          <Text style={[AppStyles.pbold, AppStyles.colorRed, AppStyles.textCenterAligned]}>
            {Localize.t('global.doNotCloseTheApp')}
          </Text>
        </OverlayCard>
      </BlurView>
    );
  }
}
