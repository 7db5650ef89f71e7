/**
 * Asks for the destination tag, by which a recipient can tell payments apart.
 */
import { createRef } from 'react';
import { Keyboard, Text, View } from 'react-native';
import { AppFonts, AppSizes, AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import type { Options } from '#/platform/navigation';
import { asFirst } from '#/platform/navigation/elements';
import type { Recipient } from '#/screens/payments/destination/destination-search';
import { RecipientName } from '#/screens/payments/recipient-name';
import { readText } from '#/services/links/read-text';
import { StringType } from '#/services/links/string-type';
import { readTypedTag } from '#/services/links/typed-tag';
import { AddressText, Button, Card, Icon, OverlayPanel, SubmitButton, TextInput } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';

export interface EnterDestinationTagOverlayProps {
  /** The recipient. His tag is in the field at the beginning, or the text that may be the tag. */
  destination: Recipient;
  /** The text for the field instead, when the panel opens again after the scanner. */
  typed?: string;
  /**
   * The reason for the question. "next": the recipient requires a tag. "set": the user wants to change it. "ask": a
   * text may contain a tag, and only the user knows.
   */
  buttonType: 'next' | 'set' | 'ask';
  /** Gets the text of the field. It is empty when there is no tag. */
  onFinish?: (tag: string) => void;
  /** Without it, the panel has no scanner. */
  onScannerRead?: (result: { tag: number }) => void;
  /** Gets the text that was in the field. */
  onScannerClose?: (typed: string) => void;
}

interface State {
  destinationTag: string;
  /** The height of the keyboard. The panel becomes higher by the same amount, because the keyboard covers it. */
  offsetBottom: number;
}

/** The id of the question. The focus starts in the field, so a screen reader has to say the question there. */
const QUESTION = 'destination-tag-question';

export class EnterDestinationTagOverlay extends Closable<EnterDestinationTagOverlayProps, State> {
  static screenName = AppScreens.Overlay.EnterDestinationTag;
  static options: Options = {
    statusBar: { visible: true, style: 'light' },
    topBar: { visible: false },
    isQuestion: true,
  };

  override state: State = {
    destinationTag: this.props.typed ?? String(this.props.destination.tag ?? this.props.destination.doubtfulTag ?? ''),
    offsetBottom: 0,
  };
  private readonly panel = createRef<OverlayPanel>();
  private answer?: string;

  override componentDidMount(): void {
    this.untilClosed(
      Keyboard.addListener('keyboardWillShow', ({ endCoordinates }) =>
        this.setState({ offsetBottom: endCoordinates.height }),
      ),
      Keyboard.addListener('keyboardWillHide', () => this.setState({ offsetBottom: 0 })),
    );
  }

  private readonly onDestinationTagChange = (text: string): void =>
    this.setState({ destinationTag: readTypedTag(text) });

  private finish(tag: string): void {
    this.answer ??= tag;
    this.panel.current?.close();
  }

  /** Passes on the first answer, even if something else closes the panel before it has slid out. */
  private readonly onClose = (): void => {
    if (this.answer !== undefined) this.props.onFinish?.(this.answer);
  };

  override render() {
    const { destination, buttonType, onScannerRead, onScannerClose } = this.props;
    const { destinationTag, offsetBottom } = this.state;
    const isAsked = buttonType === 'next';
    const isInDoubt = buttonType === 'ask';
    const height = AppSizes.moderateScale(420) + (isInDoubt ? AppSizes.scale(60) : 0);
    const request = isAsked ? 'send.thisAddressRequiredDestinationTag' : 'send.pleaseEnterTheDestinationTag';
    // If the number is only a guess, people have to check it. The usual question would make them believe that it is
    // right.
    const question = destination.doubtfulTag ? 'send.destinationTagWarningConfirm' : request;
    const isRefused = destinationTag !== '' && readText(destinationTag).type !== StringType.XrplDestinationTag;
    return (
      <OverlayPanel
        button={{ label: Localize.t('global.cancel') }}
        extraBottomInset
        height={Math.min(height + offsetBottom, AppSizes.heightPercentageToDP(98))}
        id={EnterDestinationTagOverlay.screenName}
        onClose={this.onClose}
        ref={this.panel}
        testID="enter-destination-tag-overlay"
        title={Localize.t('global.destinationTag')}
      >
        <Text id={QUESTION} style={[AppStyles.p, AppStyles.textCenterAligned]}>
          {Localize.t(question)}
        </Text>
        <Card style={styles.recipient}>
          <Icon name="IconInfo" size={20} style={AppStyles.imgColorGrey} />
          <View style={styles.names}>
            <RecipientName address={destination.address} name={destination.name} />
            <AddressText>{destination.address}</AddressText>
          </View>
        </Card>
        <View>
          <TextInput
            {...asFirst()}
            {...{ 'aria-describedby': QUESTION }}
            accessibilityLabel={Localize.t('global.destinationTag')}
            inputStyle={[styles.tag, destinationTag ? styles.tagTyped : null]}
            keyboardType="number-pad"
            onChangeText={this.onDestinationTagChange}
            onScannerClose={() => onScannerClose?.(destinationTag)}
            onScannerOpen={() => this.panel.current?.close()}
            onScannerRead={onScannerRead}
            placeholder={Localize.t('send.enterDestinationTag')}
            returnKeyType="done"
            scannerType={StringType.XrplDestinationTag}
            showScanner={onScannerRead !== undefined}
            testID="destination-tag-input"
            value={destinationTag}
          />
          {/* This view always exists, because a screen reader only announces new text in a place that it knows. */}
          <View aria-live="polite" style={styles.refusal}>
            {isRefused ? (
              <Text style={[AppStyles.subtext, AppStyles.colorRed, AppStyles.textCenterAligned]}>
                {Localize.t('send.invalidDestinationTag')}
              </Text>
            ) : null}
          </View>
        </View>
        <View style={[styles.footer, { marginBottom: offsetBottom }]}>
          <SubmitButton
            green
            isDisabled={isRefused || (isInDoubt && destinationTag === '')}
            label={Localize.t(isAsked ? 'global.next' : 'global.apply')}
            numberOfLines={1}
            onPress={() => this.finish(destinationTag)}
            testID="apply-tag-button"
          />
          {isInDoubt ? (
            <Button
              label={Localize.t('send.noDestinationTag')}
              light
              onPress={() => this.finish('')}
              testID="no-tag-button"
            />
          ) : null}
        </View>
      </OverlayPanel>
    );
  }
}

const styles = StyleService.create({
  recipient: { flexDirection: 'row', alignItems: 'center', gap: 10, marginVertical: AppSizes.paddingMid },
  names: { flex: 1, minWidth: 0 },
  tag: { textAlign: 'center' },
  tagTyped: { fontFamily: AppFonts.base.familyMonoBold, fontSize: AppFonts.h5.size },
  refusal: { marginTop: 5 },
  footer: { marginTop: 'auto', paddingBottom: AppSizes.paddingSml, gap: 10 },
});
