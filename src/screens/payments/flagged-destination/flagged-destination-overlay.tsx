/**
 * Warns people who want to pay to an account that is known to be a scam. To continue, they have to give a reason.
 */
import { createRef } from 'react';
import { Keyboard, type KeyboardEvent, Text, View } from 'react-native';
import { Toast } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppFonts, AppSizes, AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { describeFailure } from '#/base/failure';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { needed } from '#/base/within';
import type { Options } from '#/platform/navigation';
import { AuthenticationService } from '#/services/authentication-service';
import { BackendService } from '#/services/backend-service';
import { Button, Icon, OverlayCard, TextInput } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';

interface FlaggedDestinationOverlayProps {
  /** The address of the account. */
  destination: string;
  /** Called after the backend has received the reason. */
  onContinue?: () => void;
  /**
   * Handed to the card's `close` by Cancel. When the overlay is withdrawn, neither this nor
   * `onContinue` runs.
   */
  onDismissed?: () => void;
}

interface State {
  /**
   * While this is empty, Continue is disabled. The field limits it to 600 characters.
   */
  reasonText: string;
  /**
   * Set when the reason is sent and reset only after a failure. After a success it stays `true`,
   * so the button can't start a second request while the card closes.
   */
  isLoading: boolean;
  /** The height of the keyboard. */
  covered: number;
}

const logger = LoggerService.createLogger('FlaggedDestination');

/**
 * The typed reason goes from the field into the state and, on Continue, together with the address
 * to the backend. The card closes and `onContinue` runs only after that request has succeeded. A
 * failure leaves the dialog open with the text intact, so people can try again. Cancel sends
 * nothing.
 */
export class FlaggedDestinationOverlay extends Closable<FlaggedDestinationOverlayProps, State> {
  static screenName = AppScreens.Overlay.FlaggedDestination;
  static options: Options = { topBar: { visible: false }, isQuestion: true };

  override state: State = { reasonText: '', isLoading: false, covered: 0 };
  /**
   * React empties this ref when the card unmounts, so after a wait it also tells whether the
   * dialog is still there.
   */
  private readonly card = createRef<OverlayCard>();
  private readonly reason = createRef<TextInput>();

  override componentDidMount(): void {
    // When this signal aborts, the question goes away unanswered, and the payment doesn't
    // continue.
    this.onAbort(AuthenticationService.presence, this.withdraw);
    // The card gets smaller, which may hide the field. The focus scrolls it into view again.
    const cover = ({ endCoordinates }: KeyboardEvent) =>
      this.setState({ covered: endCoordinates.height }, () => this.reason.current?.focus());
    // The listeners are handed over to end with the overlay. If they outlived it, they would set
    // the state of an unmounted component.
    this.untilClosed(
      Keyboard.addListener('keyboardWillShow', cover),
      Keyboard.addListener('keyboardWillHide', () => this.setState({ covered: 0 })),
    );
  }

  /**
   * Removes the overlay by its name instead of through `card.close`, because no callback may run
   * here.
   */
  private readonly withdraw = (): void => void Navigator.dismissOverlay(FlaggedDestinationOverlay.screenName);

  private readonly onReasonTextChange = (reasonText: string): void => this.setState({ reasonText });

  private readonly onContinuePressed = async (): Promise<void> => {
    const { destination, onContinue } = this.props;
    this.setState({ isLoading: true });
    try {
      // This has to come before the close: if it throws, the next line is skipped and `onContinue`
      // isn't called.
      await needed(BackendService.auditTrail(destination, { reason: this.state.reasonText }));
      // If the card was unmounted during the request, for instance after Cancel, `current` is null
      // and `onContinue` doesn't run, although the backend has the reason.
      this.card.current?.close(() => onContinue?.());
    } catch (failure) {
      logger.warn('auditTrail', failure);
      // Makes the button usable again for another try.
      this.setState({ isLoading: false });
      // People may have left the dialog meanwhile.
      if (this.card.current) Toast(describeFailure(failure));
    }
  };

  private readonly onDismiss = (): void => this.card.current?.close(() => this.props.onDismissed?.());

  override render() {
    const { reasonText, isLoading, covered } = this.state;
    const red = [AppStyles.colorRed, AppStyles.textCenterAligned];
    // With a screen height of 800 and a keyboard of 300, the card is raised by 300 and may be 0.9
    // * 500 = 450 high. Without a keyboard this is `false`, which React Native ignores as a style.
    const room = covered > 0 && { marginBottom: covered, maxHeight: 0.9 * (AppSizes.screen.height - covered) };
    return (
      <OverlayCard
        footer={
          <View style={styles.buttons}>
            <View style={AppStyles.flex1}>
              <Button label="Cancel" onPress={this.onDismiss} testID="cancel-button" />
            </View>
            <View style={AppStyles.flex1}>
              <Button
                isDisabled={!reasonText}
                isLoading={isLoading}
                label={Localize.t('global.continue')}
                light
                onPress={this.onContinuePressed}
                testID="continue-button"
              />
            </View>
          </View>
        }
        id={FlaggedDestinationOverlay.screenName}
        isLocked
        ref={this.card}
        style={room}
        testID="flagged-destination-overlay"
      >
        <View style={styles.content}>
          <Icon name="IconInfo" size={60} style={AppStyles.imgColorRed} />
          <Text accessibilityRole="header" style={[AppStyles.h5, red]}>
            {`${Localize.capitals(Localize.t('global.danger'))}!`}
          </Text>
          <Text style={[AppStyles.pbold, red]}>{Localize.t('send.probableLossOfFunds')}</Text>
          <Text adjustsFontSizeToFit numberOfLines={1} style={styles.address}>
            {`"${this.props.destination}"`}
          </Text>
          <Text style={[AppStyles.p, AppStyles.textCenterAligned]}>
            {Localize.t('send.addressIsUnderInvestigationPleaseCancel')}
          </Text>
          <Text style={[AppStyles.subtext, AppStyles.textCenterAligned]}>
            {Localize.t('send.toContinueProvideReasonInYourOwnWords')}
          </Text>
          <TextInput
            accessibilityLabel={Localize.t('send.pleaseEnterYourReasonToContinue')}
            blurOnSubmit
            inputStyle={styles.reason}
            maxLength={600}
            multiline
            onChangeText={this.onReasonTextChange}
            placeholder={Localize.t('send.pleaseEnterYourReasonToContinue')}
            ref={this.reason}
            returnKeyType="done"
            testID="reason-input"
            value={reasonText}
          />
        </View>
      </OverlayCard>
    );
  }
}

/**
 * `content` centres its children, so a child that needs the full width has to stretch itself. The
 * address does, because its single line is shrunk to fit the width it gets.
 */
const styles = StyleService.create({
  content: { alignSelf: 'stretch', alignItems: 'center', gap: 10 },
  address: {
    alignSelf: 'stretch',
    fontFamily: AppFonts.base.familyMonoBold,
    fontSize: AppFonts.subtext.size,
    color: '$textPrimary',
    textAlign: 'center',
  },
  reason: { height: AppSizes.heightPercentageToDP(10), textAlign: 'center' },
  buttons: { flexDirection: 'row', gap: 10, paddingTop: 20 },
});
