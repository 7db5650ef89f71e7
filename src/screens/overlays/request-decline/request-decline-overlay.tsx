/**
 * Asks what happens to a sign request that the user leaves without signing.
 */
import { Component } from 'react';
import { Text, View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppSizes, AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import type { Options } from '#/platform/navigation';
import { Button, OverlayPanel } from '#/ui/kit';

interface RequestDeclineOverlayProps {
  /** Called if the request stays open. */
  onClose?: () => void;
  /** Called if the request is declined. */
  onDecline?: () => void;
}

/**
 * Offers two ways out, each with its own callback, and both end in `answer`. The request itself
 * isn't known here: the caller has to ignore or reject it in the callback it passed.
 */
export class RequestDeclineOverlay extends Component<RequestDeclineOverlayProps> {
  /**
   * Serves both as the id of the panel and as the id to dismiss. The two must be the same, or
   * `answer` would not close this overlay.
   */
  static screenName = AppScreens.Overlay.RequestDecline;
  static options: Options = { statusBar: { visible: true, style: 'light' }, isQuestion: true };

  /** The caller continues at once, so the panel closes without an animation. */
  private answer = (callback?: () => void): void => {
    // The callback runs before the overlay is dismissed and isn't awaited, so slow work in it
    // doesn't hold up the closing. If it throws at once, the next line isn't reached and the
    // overlay stays open. Without a callback, the button just closes the overlay.
    callback?.();
    Navigator.dismissOverlay(RequestDeclineOverlay.screenName);
  };

  override render() {
    const { onClose, onDecline } = this.props;
    // Both words are used twice, in the explanation and as button labels, so that the text names
    // exactly what the buttons say.
    const [close, decline] = [Localize.t('global.close'), Localize.t('global.decline')];
    return (
      <OverlayPanel
        extraBottomInset
        height={AppSizes.moderateScale(370)}
        id={RequestDeclineOverlay.screenName}
        testID="request-decline-overlay"
      >
        <View style={styles.content}>
          <Text
            accessibilityRole="header"
            adjustsFontSizeToFit
            minimumFontScale={0.7}
            numberOfLines={1}
            style={[AppStyles.h5, AppStyles.textCenterAligned]}
          >
            {Localize.t('payload.whatDoYouWantToDo')}
          </Text>
          <Text style={[AppStyles.p, AppStyles.textCenterAligned]}>
            <Text style={[AppStyles.bold, AppStyles.colorGrey]}>{close}</Text>
            {` ${Localize.t('payload.willIgnoreTheRequestAndClose')} `}
            <Text style={[AppStyles.bold, AppStyles.colorRed]}>{decline}</Text>
            {` ${Localize.t('payload.willRejectTheSignRequest')}`}
          </Text>
          <View style={styles.buttons}>
            <Button
              label={close}
              numberOfLines={1}
              onPress={() => this.answer(onClose)}
              secondary
              testID="close-button"
            />
            <Button
              icon="IconTrash"
              label={decline}
              onPress={() => this.answer(onDecline)}
              red
              testID="decline-button"
            />
          </View>
        </View>
      </OverlayPanel>
    );
  }
}

/**
 * The content fills the panel, and the automatic top margin pushes the buttons to its lower end,
 * whatever the length of the explanation.
 */
const styles = StyleService.create({
  content: { flex: 1, gap: 15 },
  buttons: { gap: 20, marginTop: 'auto', paddingBottom: AppSizes.paddingSml },
});
