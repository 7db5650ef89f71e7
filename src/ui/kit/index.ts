/**
 * The controls that every screen is drawn from. Import them from here, and colours, sizes, fonts, pictures and shared styles
 * from `#/app/theme`. The gallery (`npm run dev`, then /gallery/) shows each one.
 */

// Acting

export { Button, type ButtonProps } from './button/button';
/** The return key presses it from any field of its screen. */
export { SubmitButton } from './button/submit-button';
/** "Back" and "Next" at the foot of a step. */
export { ButtonPair, type ButtonPairProps } from './button-pair/button-pair';
/** Three presses in a row on what looks like a text. */
export { MultiPressDetector } from './multi-press-detector/multi-press-detector';
/** With a shadow: the buttons of the home screen. */
export { RaisedButton, type RaisedButtonProps } from './raised-button/raised-button';
/** The slide that signs or pays. */
export { SwipeButton, type SwipeButtonProps } from './swipe-button/swipe-button';
/** Makes anything a button. */
export { TouchableDebounce, type TouchableDebounceProps } from './touchable-debounce/touchable-debounce';

// Rows and cards

/** The small heading over a field, a card or a day. */
export { Caption, type CaptionProps } from './caption/caption';
/** A tinted box. */
export { Card, type CardProps } from './card/card';
/** Opens and closes by its footer. */
export { ExpandableView, type ExpandableViewProps } from './expandable-view/expandable-view';
export { HorizontalLine, type HorizontalLineProps } from './horizontal-line/horizontal-line';
/** Picture, title over second line, amount or button: tokens, events, contacts. */
export { ListRow, type ListRowProps } from './list-row/list-row';
/** Text with a value, a chevron or a switch. */
export { SettingsRow, type SettingsRowProps } from './settings-row/settings-row';
/** A long list that people may put into another order. */
export { RowGrip } from './sortable-flat-list/row';
export { SortableFlatList, type SortableFlatListProps } from './sortable-flat-list/sortable-flat-list';
/** An empty strip. */
export { Spacer } from './spacer/spacer';

// Choosing

/** One choice of many, from a list that opens below it. */
export { AccordionPicker, type AccordionPickerProps } from './accordion-picker/accordion-picker';
export { CheckBox, type CheckBoxProps } from './check-box/check-box';
/** A row of a sheet to choose from, with its mark at the end; and how high such a sheet is. */
export { ChoiceRow, type ChoiceRowProps, choicePanelSize } from './choice-row/choice-row';
/** A row of a page or dialog to choose from, with its mark at the start. */
export { RadioButton, type RadioButtonProps } from './radio-button/radio-button';
/** The sections of a screen, side by side. */
export { type Segment, SegmentButtons, type SegmentButtonsProps } from './segment-buttons/segment-buttons';
export { Switch, type SwitchProps } from './switch/switch';

// Typing

export { AmountValueType } from './amount-input/amount-format';
export { AmountInput, type AmountInputProps } from './amount-input/amount-input';
export { AmountRefusal } from './amount-input/amount-refusal';
export {
  type DerivationPath,
  DerivationPathInput,
  type DerivationPathInputProps,
} from './derivation-path-input/derivation-path-input';
/** A caption, a field, and what is wrong with it. */
export { FormField, type FormFieldProps } from './form-field/form-field';
/** Keeps the field in use above the keyboard. */
export {
  KeyboardAwareScrollView,
  type KeyboardAwareScrollViewProps,
} from './keyboard-aware-scroll-view/keyboard-aware-scroll-view';
/** A passphrase, old or new. */
export { PasswordInput, type PasswordInputProps } from './password-input/password-input';
/** A new code, a box for each digit. */
export { PinInput, type PinInputProps } from './pin-input/pin-input';
export { SearchBar, type SearchBarProps } from './search-bar/search-bar';
/** The app's passcode, with a keypad. */
export { SecurePinInput, type SecurePinInputProps } from './secure-pin-input/secure-pin-input';
/** Any other text, with a scanner if wanted. */
export { TextInput, type TextInputProps } from './text-input/text-input';

// Telling

/** An address or a hash, cut in its middle. */
export { AddressText, type AddressTextProps } from './address-text/address-text';
/** An amount with its currency. */
export { AmountText, type AmountTextProps } from './amount-text/amount-text';
/** A small coloured label. */
export { Badge, type BadgeProps, BadgeType } from './badge/badge';
/** Picture, sentence, button: a list without rows. */
export { EmptyState, type EmptyStateProps } from './empty-state/empty-state';
/** A hint or a warning in a coloured box. */
export { InfoMessage, type InfoMessageProps } from './info-message/info-message';
export { JsonTree, type JsonTreeProps } from './json-tree/json-tree';
/** A long text that opens. */
export { ReadMore, type ReadMoreProps } from './read-more/read-more';
/** A text that may still be on its way. */
export { TextPlaceholder, type TextPlaceholderProps } from './text-placeholder/text-placeholder';

// Pictures

/** A picture in a rounded frame. */
export { Avatar, type AvatarProps } from './avatar/avatar';
export { Icon, type IconProps } from './icon/icon';
/** An icon among pictures. */
export { IconTile, type IconTileProps } from './icon-tile/icon-tile';
/** On white, for other phones to scan. */
export { QRCode, type QRCodeProps } from './qr-code/qr-code';
/** Two letters in place of a picture. */
export { TextAvatar } from './text-avatar/text-avatar';

// Progress

/** Makes its content beat while something loads. */
export { HeartBeatAnimation } from './heart-beat-animation/heart-beat-animation';
export { LoadingIndicator, type LoadingIndicatorProps } from './loading-indicator/loading-indicator';
/** The numbered steps of a long flow. */
export { NumberSteps, type NumberStepsProps } from './number-steps/number-steps';
export { ProgressBar, type ProgressBarProps } from './progress-bar/progress-bar';

// Frames

/** Blurs what lies behind. */
export { BlurBackdrop as BlurView } from '#/platform/blur-backdrop';
/** A stranger's page. */
export { WebView, type WebViewProps } from '#/platform/web-view';
/** The sheet itself; overlays take `OverlayPanel`. */
export { ActionPanel, type ActionPanelProps } from './action-panel/action-panel';
/** A dialog over a dimmed screen; overlays that fade take `OverlayCard`. */
export { AnimatedDialog, type AnimatedDialogProps } from './animated-dialog/animated-dialog';
/** The page with soft shapes behind its upper part. */
export { BackgroundShapes, type BackgroundShapesProps } from './background-shapes/background-shapes';
/** The bar at the bottom of a screen. */
export { Footer, type FooterProps } from './footer/footer';
/** The bar at the top of a screen. */
export { Header, type HeaderProps } from './header/header';
/** An overlay that is a card in the middle of the screen. */
export { OverlayCard, type OverlayCardProps } from './overlay-card/overlay-card';
/** An overlay that is a sheet with a title. */
export { OverlayPanel, type OverlayPanelProps } from './overlay-panel/overlay-panel';
/** Title and button of a sheet or dialog. */
export { SheetHeader, type SheetHeaderProps } from './sheet-header/sheet-header';
/** Pages to swipe through at the start. */
export { Slide, Slider, type SliderProps } from './slider/slider';
/** Cards side by side. */
export { Swiper, type SwiperProps } from './swiper/swiper';
/** The name of a screen without a title. */
export { UnseenHeading } from './unseen-heading/unseen-heading';
/** A page of our own, with its loading and its failure. */
export { WebViewBrowser, type WebViewBrowserProps } from './web-view/web-view-browser';
export { WholeText, type WholeTextProps } from './whole-text/whole-text';
