/**
 * Shows a destination tag in large digits, so that people compare it before they pay.
 */
import { Component, createRef } from 'react';
import { Text } from 'react-native';
import { AppFonts, AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import type { Options } from '#/platform/navigation';
import { Button, Icon, OverlayCard, Spacer } from '#/ui/kit';

interface ConfirmDestinationTagOverlayProps {
  /**
   * A text and not a number, because `render` splits it into characters and puts spaces between
   * them: `12345` is shown as `1 2 3 4 5`.
   */
  destinationTag: string;
  /** Both are called after the dialog has disappeared. */
  onConfirm?: () => void;
  onChange?: () => void;
  /** Called before `onConfirm` or `onChange`. */
  onDismissed?: () => void;
}

/**
 * Both buttons go through `dismiss` and differ only in the callback they pass. The overlay keeps
 * no state: the answer reaches the caller solely through the props.
 */
export class ConfirmDestinationTagOverlay extends Component<ConfirmDestinationTagOverlayProps> {
  static screenName = AppScreens.Overlay.ConfirmDestinationTag;
  static options: Options = { topBar: { visible: false }, isQuestion: true };

  /**
   * Gives access to the card's `close`, which runs its callback once the dialog has gone.
   */
  private readonly card = createRef<OverlayCard>();

  /**
   * `then` is the callback from the moment of the press, while `onDismissed` is read from the
   * props when the card has closed. Without a mounted card nothing is called.
   */
  private dismiss(then?: () => void): void {
    this.card.current?.close(() => {
      // The order is part of the contract: the caller learns that the dialog is gone before `then`
      // may open something else.
      this.props.onDismissed?.();
      then?.();
    });
  }

  override render() {
    return (
      <OverlayCard
        id={ConfirmDestinationTagOverlay.screenName}
        ref={this.card}
        testID="confirm-destination-tag-overlay"
      >
        <Icon name="IconInfo" size={60} style={AppStyles.imgColorOrange} />
        <Spacer size={20} />
        <Text accessibilityRole="header" style={[AppStyles.h5, AppStyles.colorOrange, AppStyles.textCenterAligned]}>
          {Localize.t('send.doubleCheckDestinationTag')}
        </Text>
        <Spacer size={20} />
        <Text style={[AppStyles.p, AppStyles.textCenterAligned]}>
          {Localize.t('send.destinationTagWarningConfirm')}
        </Text>
        <Spacer size={30} />
        <Text adjustsFontSizeToFit numberOfLines={1} style={styles.tag} testID="destination-tag">
          {[...this.props.destinationTag].join(' ')}
        </Text>
        <Spacer size={30} />
        <Button
          label={Localize.t('global.looksGood')}
          onPress={() => this.dismiss(this.props.onConfirm)}
          style={AppStyles.stretchSelf}
          testID="confirm-tag-button"
        />
        <Spacer size={10} />
        <Button
          label={Localize.t('global.change')}
          light
          onPress={() => this.dismiss(this.props.onChange)}
          style={AppStyles.stretchSelf}
          testID="change-tag-button"
        />
      </OverlayCard>
    );
  }
}

/**
 * The tag stretches across the card, which gives `adjustsFontSizeToFit` a width to fit into. The
 * size of `h3` is the upper limit: a tag of ten digits takes 19 characters with its spaces, and
 * shrinks if the line is too narrow.
 */
const styles = StyleService.create({
  tag: {
    alignSelf: 'stretch',
    fontFamily: AppFonts.base.familyMonoBold,
    fontSize: AppFonts.h3.size,
    color: '$textPrimary',
    textAlign: 'center',
  },
});
