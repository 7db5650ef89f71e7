/**
 * The controls that every screen is drawn from. Import them from here. Colours, sizes, fonts, pictures and shared
 * styles come from `#/app/theme`. Most controls can be seen in the gallery (`npm run dev`, then /gallery/).
 */

// Buttons

export { Button, type ButtonProps } from './button/button';
/** The button that completes a form. The return key in any field of its screen presses it, too. */
export { SubmitButton } from './button/submit-button';
/** "Back" and "Next" at the end of a step. */
export { ButtonPair, type ButtonPairProps } from './button-pair/button-pair';
/** Reacts to several quick presses on something that looks like a text. */
export { MultiPressDetector } from './multi-press-detector/multi-press-detector';
/** A button with a shadow, as on the home screen. */
export { RaisedButton, type RaisedButtonProps } from './raised-button/raised-button';
/** The slide with which people sign or pay. */
export { SwipeButton, type SwipeButtonProps } from './swipe-button/swipe-button';
/** Makes a button of any content. */
export { TouchableDebounce, type TouchableDebounceProps } from './touchable-debounce/touchable-debounce';

// Rows and cards

/** The small heading above a field, a card or a day. */
export { Caption, type CaptionProps } from './caption/caption';
/** A tinted box. */
export { Card, type CardProps } from './card/card';
/** A block that people can open and close. */
export { ExpandableView, type ExpandableViewProps } from './expandable-view/expandable-view';
export { HorizontalLine, type HorizontalLineProps } from './horizontal-line/horizontal-line';
/** A picture, a title above a second line, and an amount or a button: for tokens, events and contacts. */
export { ListRow, type ListRowProps } from './list-row/list-row';
/** A text with a value, a chevron or a switch. */
export { SettingsRow, type SettingsRowProps } from './settings-row/settings-row';
/** A long list that people can sort, and the part of a row by which the mouse drags it. */
export { RowGrip } from './sortable-flat-list/row';
export { SortableFlatList, type SortableFlatListProps } from './sortable-flat-list/sortable-flat-list';
/** An empty space. */
export { Spacer } from './spacer/spacer';

// Choices

/** One of many choices, with a list that opens below it. */
export { AccordionPicker, type AccordionPickerProps } from './accordion-picker/accordion-picker';
export { CheckBox, type CheckBoxProps } from './check-box/check-box';
/** A row in a sheet with choices. Its mark is at the end. `choicePanelSize` returns the height of such a sheet. */
export { ChoiceRow, type ChoiceRowProps, choicePanelSize } from './choice-row/choice-row';
/** A row on a page or in a dialog with choices. Its mark is at the start. */
export { RadioButton, type RadioButtonProps } from './radio-button/radio-button';
/** Buttons side by side, for the sections of a screen. */
export { type Segment, SegmentButtons, type SegmentButtonsProps } from './segment-buttons/segment-buttons';
export { Switch, type SwitchProps } from './switch/switch';

// Fields

export { AmountValueType } from './amount-input/amount-format';
export { AmountInput, type AmountInputProps } from './amount-input/amount-input';
export { AmountRefusal } from './amount-input/amount-refusal';
export {
  type DerivationPath,
  DerivationPathInput,
  type DerivationPathInputProps,
} from './derivation-path-input/derivation-path-input';
/** A field with its caption, and with an error below it. */
export { FormField, type FormFieldProps } from './form-field/form-field';
/** Keeps the field in which people type above the keyboard. */
export {
  KeyboardAwareScrollView,
  type KeyboardAwareScrollViewProps,
} from './keyboard-aware-scroll-view/keyboard-aware-scroll-view';
/** A field for a passphrase, new or not. */
export { PasswordInput, type PasswordInputProps } from './password-input/password-input';
/** A field for a new code, with one box for each digit. */
export { PinInput, type PinInputProps } from './pin-input/pin-input';
export { SearchBar, type SearchBarProps } from './search-bar/search-bar';
/** A field for the app's passcode, with a keypad. */
export { SecurePinInput, type SecurePinInputProps } from './secure-pin-input/secure-pin-input';
/** A field for any other text. It can have a button that opens the scanner. */
export { TextInput, type TextInputProps } from './text-input/text-input';

// Texts and messages

/** An address or a hash. If it is too long, its middle is left out. */
export { AddressText, type AddressTextProps } from './address-text/address-text';
/** An amount with its currency. */
export { AmountText, type AmountTextProps } from './amount-text/amount-text';
/** A small coloured label. */
export { Badge, type BadgeProps, BadgeType } from './badge/badge';
/** Shown in place of an empty list: a picture, a sentence and a button. */
export { EmptyState, type EmptyStateProps } from './empty-state/empty-state';
/** A hint or a warning in a coloured box. */
export { InfoMessage, type InfoMessageProps } from './info-message/info-message';
export { JsonTree, type JsonTreeProps } from './json-tree/json-tree';
/** A long text that people can open. */
export { ReadMore, type ReadMoreProps } from './read-more/read-more';
/** A text that may still be loading. */
export { TextPlaceholder, type TextPlaceholderProps } from './text-placeholder/text-placeholder';

// Pictures

/** A picture in a rounded frame. */
export { Avatar, type AvatarProps } from './avatar/avatar';
export { Icon, type IconProps } from './icon/icon';
/** An icon as large as the pictures around it. */
export { IconTile, type IconTileProps } from './icon-tile/icon-tile';
/** A QR code on white, so that other phones can scan it. */
export { QRCode, type QRCodeProps } from './qr-code/qr-code';
/** Two letters instead of a picture. */
export { TextAvatar } from './text-avatar/text-avatar';

// Progress

/** Makes its content beat while something loads. */
export { HeartBeatAnimation } from './heart-beat-animation/heart-beat-animation';
export { LoadingIndicator, type LoadingIndicatorProps } from './loading-indicator/loading-indicator';
/** The numbered steps of a long flow. */
export { NumberSteps, type NumberStepsProps } from './number-steps/number-steps';
export { ProgressBar, type ProgressBarProps } from './progress-bar/progress-bar';

// Screens, sheets and dialogs

/** Blurs everything behind it. */
export { BlurBackdrop as BlurView } from '#/platform/blur-backdrop';
/** A web page that strangers may have written. */
export { WebView, type WebViewProps } from '#/platform/web-view';
/** The sheet itself. Overlays use `OverlayPanel`. */
export { ActionPanel, type ActionPanelProps } from './action-panel/action-panel';
/** A dialog above a dimmed screen. Overlays that fade in and out use `OverlayCard`. */
export { AnimatedDialog, type AnimatedDialogProps } from './animated-dialog/animated-dialog';
/** A page with soft shapes behind its upper part. */
export { BackgroundShapes, type BackgroundShapesProps } from './background-shapes/background-shapes';
/** The bar at the bottom of a screen. */
export { Footer, type FooterProps } from './footer/footer';
/** The bar at the top of a screen. */
export { Header, type HeaderProps } from './header/header';
/** An overlay that is a card in the middle of the screen. */
export { OverlayCard, type OverlayCardProps } from './overlay-card/overlay-card';
/** An overlay that is a sheet with a title. */
export { OverlayPanel, type OverlayPanelProps } from './overlay-panel/overlay-panel';
/** The title and the button of a sheet or dialog. */
export { SheetHeader, type SheetHeaderProps } from './sheet-header/sheet-header';
/** Pages that people swipe through when they first start the app. */
export { Slide, Slider, type SliderProps } from './slider/slider';
/** Cards side by side, with one of them in the middle. */
export { Swiper, type SwiperProps } from './swiper/swiper';
/** The name of a screen that shows no title. */
export { UnseenHeading } from './unseen-heading/unseen-heading';
/** One of our own web pages. It shows when it is loading and when it has failed. */
export { WebViewBrowser, type WebViewBrowserProps } from './web-view/web-view-browser';
export { WholeText, type WholeTextProps } from './whole-text/whole-text';
