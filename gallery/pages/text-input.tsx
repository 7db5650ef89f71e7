/*
 * Shows text fields, search bars and text placeholders in their various states. `Field` wraps the
 * text input with its own state, so that the examples can be typed in without further code.
 * `Arriving` switches placeholders between loading and loaded, and `Search` clears a search bar
 * through a ref.
 */
import { type ComponentProps, useRef, useState } from 'react';
import { View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Button, SearchBar, TextInput, TextPlaceholder } from '#/ui/kit';
import type { Examples } from '../show-examples';

const texts = { label: 'Payment to Mary Ann Evans', action: 'Show the details' };
const address = 'rHb9CJAWyB4rj91VRWn96DkukG4bwdtyTh';

/**
 * Takes `value` out of the props because they are spread last. Left inside, it would override the
 * state, and typing would have no effect. For the same reason, a caller can replace the label, and
 * one that passes `onChangeText` cuts the field off from its state.
 */
function Field({ value = '', ...props }: ComponentProps<typeof TextInput>) {
  // Reads `value` at the first draw alone. A later change of the prop doesn't reach the field.
  const [text, setText] = useState(value);
  return <TextInput accessibilityLabel="Example" onChangeText={setText} value={text} {...props} />;
}

/**
 * The placeholders get their texts even while loading, so `isLoading` alone decides what they
 * show. The button flips it both ways.
 */
function Arriving() {
  const [isLoading, setIsLoading] = useState(true);
  return (
    <View style={[AppStyles.gapExtraSml, AppStyles.leftAligned]}>
      <TextPlaceholder isLoading={isLoading} length={24} numberOfLines={1} style={AppStyles.p}>
        {texts.label}
      </TextPlaceholder>
      <TextPlaceholder isLoading={isLoading} onPress={() => {}} style={[AppStyles.subtext, AppStyles.colorGrey]}>
        {texts.action}
      </TextPlaceholder>
      <Button label={isLoading ? 'Arrive' : 'Load again'} light onPress={() => setIsLoading(!isLoading)} roundedSmall />
    </View>
  );
}

function Search() {
  // Gives access to the methods of the mounted search bar. It is null until then, hence the
  // optional call in `onPress`.
  const bar = useRef<SearchBar>(null);
  return (
    <View style={AppStyles.gapExtraSml}>
      <SearchBar placeholder="Name or address" ref={bar} />
      <Button label="Clear from outside" light onPress={() => bar.current?.clearText()} roundedSmall />
    </View>
  );
}

/**
 * The keys appear as titles above the examples. The shorthand `Search` makes the function's name a
 * title, so renaming the function changes the page.
 */
export const examples: Examples = {
  'On one line': () => (
    <View style={AppStyles.gapExtraSml}>
      <Field placeholder="Account label" testID="label" />
      <Field value="Savings" />
      <Field activeContainerStyle={AppStyles.borderGreen} placeholder="Green while it is in use" />
    </View>
  ),
  'With a scanner': () => (
    <View style={AppStyles.gapExtraSml}>
      <Field placeholder="Address" showScanner />
      <Field inputStyle={AppStyles.mono} showScanner value={address} />
    </View>
  ),
  'For a secret': () => <Field secureTextEntry value="not a real one" />,
  'On several lines': () => (
    <Field
      inputStyle={{ height: 100, paddingVertical: 12 }}
      multiline
      placeholder="What is it about?"
      textAlignVertical="top"
    />
  ),
  'While it is checked': () => <Field isLoading showScanner value={address} />,
  Search,
  'A framed search': () => (
    <SearchBar border clearButtonVisibility="always" height={40} placeholder="Always clearable" />
  ),
  'A text on its way': Arriving,
};
