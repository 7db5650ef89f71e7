/*
 * Demonstrates Button in its colours, shapes, icons and states, and with labels long enough to
 * strain the layout. Colours and shapes are lists of prop names that the examples turn into
 * boolean props. Counting wraps Button where it matters whether a press got through, and shows the
 * result in the label.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Button, type ButtonProps } from '#/ui/kit';
import type { Examples } from '../show-examples';

/**
 * Every entry is the name of a boolean Button prop: `{ [color]: true }` turns 'red' into `<Button
 * red>`. The computed key widens to string, so the compiler does not catch a misspelt name here.
 */
const colors = ['secondary', 'light', 'contrast', 'red', 'green', 'orange'] as const;
const shapes = ['rounded', 'nonBlock', 'roundedSmall', 'roundedSmallBlock', 'roundedMini'] as const;

/**
 * The props are spread first, so the label and onPress set here win over those of a caller. With
 * isLoading passed in, a count that stays at 0 shows that presses are held back.
 */
function Counting(props: ButtonProps) {
  const [presses, setPresses] = useState(0);
  return <Button {...props} label={`Pressed ${presses} times`} onPress={() => setPresses(presses + 1)} />;
}

export const examples: Examples = {
  Colours: () => (
    <View style={AppStyles.gapExtraSml}>
      <Button label="A plain button" />
      {colors.map((color) => (
        <Button key={color} label={`A ${color} button`} {...{ [color]: true }} />
      ))}
    </View>
  ),
  'A transparent one on a coloured ground': () => (
    <View style={[AppStyles.buttonBlue, AppStyles.borderRadius]}>
      <Button label="Not now" transparent />
    </View>
  ),
  // `endsWith('Mini')` holds for 'roundedMini' alone, so that is the one shape drawn light.
  Shapes: () => (
    <View style={AppStyles.gapExtraSml}>
      {shapes.map((shape) => (
        <Button key={shape} label={shape} light={shape.endsWith('Mini')} {...{ [shape]: true }} />
      ))}
    </View>
  ),
  // The last button has no visible label; its accessibilityLabel gives a screen reader something
  // to say.
  Icons: () => (
    <View style={AppStyles.gapExtraSml}>
      <Button icon="IconPlus" label="Add account" />
      <Button icon="IconChevronRight" iconPosition="right" label="Next" light />
      <Button contrast icon="IconShare" label="Share" roundedSmall />
      <Button accessibilityLabel="Scan" icon="IconScan" light rounded />
    </View>
  ),
  'While it works': () => (
    <View style={AppStyles.gapExtraSml}>
      <Button isLoading label="Send" />
      <Button isLoading label="Send" light />
      <Button contrast isLoading label="Send" />
      <Button isLoading label="Save" light roundedSmall />
      <Counting isLoading testID="busy" />
    </View>
  ),
  Disabled: () => (
    <View style={AppStyles.gapExtraSml}>
      <Button isDisabled label="Next" />
      <Button isDisabled label="Next" light />
      <Button isDisabled isLoading label="Next" />
    </View>
  ),
  'A long label': () => (
    <View style={AppStyles.gapExtraSml}>
      <Button label="Ich habe meine geheimen Nummern aufgeschrieben und sicher verwahrt" />
      <Button adjustsFontSizeToFit label="Benachrichtigungen jetzt einschalten lassen" numberOfLines={1} />
    </View>
  ),
  'Long words side by side': () => (
    <View style={[AppStyles.row, AppStyles.gapExtraSml]}>
      <Button icon="IconShare" label="Поделиться" light style={AppStyles.flex1} />
      <Button icon="IconClipboard" label="Zwischenablage öffnen" light style={AppStyles.flex1} />
    </View>
  ),
  'A double tap counts once': () => <Counting testID="counting" />,
};
