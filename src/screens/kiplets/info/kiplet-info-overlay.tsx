/**
 * A sheet about a Kiplet: its description, its maker, and buttons. The caller decides what the buttons do.
 */
import { createRef, type ReactNode } from 'react';
import { ScrollView, Text, View } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { AppSizes, AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { needed } from '#/base/within';
import { NetworkService } from '#/ledger/network/network-service';
import { afterInteractions } from '#/platform/interactions';
import type { Options } from '#/platform/navigation';
import type { KipletInfo } from '#/services/backend-replies';
import { BackendService } from '#/services/backend-service';
import { Avatar, Button, OverlayPanel, SheetHeader, TextPlaceholder } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { styles } from './styles';

/**
 * The object gives the values at run time, and the type of the same name below is the union of
 * them. A new button type is added here only, but `render` must also ask for it.
 */
export const DisplayButtonTypes = { OPEN: 'OPEN', SHARE: 'SHARE', DONATION: 'DONATION' } as const;
export type DisplayButtonTypes = (typeof DisplayButtonTypes)[keyof typeof DisplayButtonTypes];

interface KipletInfoOverlayProps {
  identifier: string;
  title?: string;
  icon?: string;
  /**
   * Without this list the sheet has no action buttons, even if the functions below are given.
   */
  displayButtonTypes?: DisplayButtonTypes[];
  /** These functions are called after the sheet has closed. */
  onOpenPress?: () => void;
  onSharePress?: () => void;
  /** `amount` is missing if the user wants to enter one. */
  onDonationPress?: (amount?: number) => void;
}

/**
 * Used if the backend names no amounts for this Kiplet.
 */
const usualDonations = [2, 5, 10];

/**
 * The header is drawn from the props at once, while the texts in the body wait for `info`. Each
 * action button closes the sheet and passes the caller's function to the panel, so the next screen
 * doesn't have to open over this one.
 */
export class KipletInfoOverlay extends Closable<KipletInfoOverlayProps, { info?: KipletInfo }> {
  static screenName = AppScreens.Overlay.KipletInfo;
  static options: Options = { statusBar: { style: 'light' }, topBar: { visible: false } };

  override state: { info?: KipletInfo } = {};
  /**
   * Closes the sheet, and also tells `load` whether the sheet is still there.
   */
  private readonly panel = createRef<OverlayPanel>();

  override componentDidMount(): void {
    // The promise is dropped here, so `load` catches its failures itself.
    this.untilClosed(afterInteractions(() => void this.load()));
  }

  /**
   * The state is set inside the promise chain and not after the `await`. So the info appears
   * whenever the reply comes, even if the wait has already ended with an error and the prompt was
   * shown.
   */
  private async load(): Promise<void> {
    try {
      // A late answer is still shown.
      const shown = BackendService.getKipletInfo(this.props.identifier).then((info) => this.setState({ info }));
      // If this rejects, the `catch` below decides whether people hear about it.
      await needed(shown);
    } catch {
      // If people have closed the sheet, they needn't know about the failure.
      if (this.panel.current) Prompt(Localize.t('global.error'), Localize.t('kiplet.unableToFetchKipletInfo'));
    }
  }

  /**
   * Without a mounted panel, neither the closing nor `after` happens. The close button in the
   * header passes no function.
   */
  private readonly close = (after?: () => void): void => this.panel.current?.close(after);

  override render() {
    // `title` falls back to an empty text and the list to no buttons, so a caller may give just
    // the identifier.
    const { title = '', icon, displayButtonTypes = [], onOpenPress, onSharePress } = this.props;
    // As long as this is `undefined`, each `info && …` below passes `undefined` to its `Line`,
    // which then shows a placeholder. Once the info is there, a field that the backend left out
    // becomes a string, because otherwise its placeholder would stay forever.
    const { info } = this.state;
    // Donations need two things: this type in the list and `donation` in the info, so that block
    // appears only after loading. The footer depends on the other two types, and with `DONATION`
    // alone there is none.
    const offers = (type: DisplayButtonTypes) => displayButtonTypes.includes(type);
    return (
      <OverlayPanel
        height={AppSizes.heightPercentageToDP(80)}
        id={KipletInfoOverlay.screenName}
        ref={this.panel}
        testID="kiplet-info-overlay"
      >
        <View style={styles.header}>
          <Avatar containerStyle={styles.icon} name={title} size={30} source={{ uri: icon }} />
          <View style={AppStyles.flex1}>
            <SheetHeader button={{ label: Localize.t('global.close'), onPress: () => this.close() }} title={title} />
          </View>
        </View>
        <ScrollView contentContainerStyle={styles.body} style={AppStyles.flex1}>
          <Block title={`📝\u00a0 ${Localize.t('global.description')}`}>
            <Line length={200} text={info && (info.description ?? '')} />
          </Block>
          <Block title={`👨\u200d💻\u00a0 ${Localize.t('global.details')}`}>
            <Line isLabel length={40} text={info && Localize.t('kiplet.projectHomePage')} />
            <Line length={30} text={info && (info.websiteUrl ?? '')} />
          </Block>
          <Block title={`🙋\u00a0 ${Localize.t('kiplet.supportAndQuestions')}`}>
            <Line isLabel length={40} text={info && Localize.t('kiplet.website')} />
            <Line length={30} text={info && (info.supportUrl ?? '')} />
          </Block>
          {info?.donation && offers('DONATION') ? this.renderDonation(info) : null}
        </ScrollView>
        {offers('OPEN') || offers('SHARE') ? (
          <View style={styles.footer}>
            {offers('OPEN') ? (
              <Button
                label={Localize.t('kiplet.openKiplet')}
                onPress={() => this.close(onOpenPress)}
                rounded
                style={styles.footerButton}
              />
            ) : null}
            {offers('SHARE') ? (
              <Button
                icon="IconShare"
                label={Localize.t('global.share')}
                light
                onPress={() => this.close(onSharePress)}
                rounded
                style={styles.footerButton}
              />
            ) : null}
          </View>
        ) : null}
      </OverlayPanel>
    );
  }

  /**
   * The default applies only if the amounts are `undefined`. An empty list leaves just the button
   * for choosing an amount. The amounts are also the React keys, so none may occur twice.
   */
  private renderDonation({ donateAmountsInNativeAsset: amounts = usualDonations }: KipletInfo) {
    // The button for 5 closes the sheet and then calls `onDonationPress(5)`. The button for
    // choosing calls `donate()`, so the caller gets `undefined`. The prop is read when the
    // callback runs, and may be missing.
    const donate = (amount?: number) => this.close(() => this.props.onDonationPress?.(amount));
    return (
      <Block title={`☕ \u00a0${Localize.t('kiplet.donateToTheCreator')}`}>
        <ScrollView
          bounces={false}
          contentContainerStyle={styles.amounts}
          horizontal
          showsHorizontalScrollIndicator={false}
        >
          {amounts.map((amount) => (
            <Button
              key={amount}
              label={`${Localize.formatNumber(amount)} ${NetworkService.getNativeAsset()}`}
              onPress={() => donate(amount)}
              roundedSmall
              secondary
            />
          ))}
        </ScrollView>
        <Button
          contrast
          label={Localize.t('kiplet.chooseAmount')}
          onPress={() => donate()}
          roundedSmall
          style={styles.choose}
        />
      </Block>
    );
  }
}

/**
 * The space between the title and its lines comes from `gap` in `styles.block`, so the children
 * need no margins.
 */
const Block = ({ title, children }: { title: string; children: ReactNode }) => (
  <View style={styles.block}>
    <Text style={AppStyles.pbold}>{title}</Text>
    {children}
  </View>
);

/** `text` is `undefined` while it loads. */
const Line = ({ text, length, isLabel }: { text?: string; length: number; isLabel?: boolean }) => (
  <TextPlaceholder
    isLoading={text === undefined}
    length={length}
    selectable={!isLabel}
    style={isLabel ? styles.label : AppStyles.subtext}
  >
    {text}
  </TextPlaceholder>
);
