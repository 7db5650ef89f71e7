/*
 * Demonstrates controls for choosing and pressing: radio buttons, check boxes, raised buttons and
 * segments. Each example is a component with one piece of state, which it passes down as a prop
 * and changes from the control's press callback. The controls therefore show a new choice after
 * the parent has rendered again.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { CheckBox, RadioButton, RaisedButton, SegmentButtons } from '#/ui/kit';
import type { Examples } from '../show-examples';

function Radio() {
  // One string for three rows, so no two of them can be checked together. RadioButton hands its
  // value to onPress: pressing the second row sets 'fast', which unchecks 'safe' in the same
  // render. The last two rows are disabled and do not depend on it.
  const [choice, setChoice] = useState('safe');
  return (
    <View>
      <RadioButton
        checked={choice === 'safe'}
        description="You can restore your account when you lose your phone."
        label="Write your account secret down now (safer)"
        onPress={setChoice}
        testID="safe"
        value="safe"
      />
      <RadioButton
        checked={choice === 'fast'}
        danger
        description="You lose your account when you lose your phone."
        label="Fast onboarding (risky)"
        onPress={setChoice}
        testID="fast"
        value="fast"
      />
      <RadioButton
        checked={choice === 'key'}
        label="Savings"
        labelSmall="rHb9CJA...wdtyTh"
        lessVerticalPadding
        onPress={setChoice}
        value="key"
      />
      <RadioButton checked disabled label="Chosen and fixed" />
      <RadioButton disabled label="Not available" />
    </View>
  );
}

/**
 * The box does not flip itself; the handler negates the state and passes it back through
 * `checked`. The second box has a constant `checked` and stays ticked.
 */
function Check() {
  const [checked, setChecked] = useState(false);
  return (
    <View>
      <CheckBox
        checked={checked}
        description="People who scan the code only need to confirm."
        label="Request with amount"
        onPress={() => setChecked(!checked)}
        testID="check"
      />
      <CheckBox checked label="A ticked one" labelSmall="with a small line" />
    </View>
  );
}

/**
 * The three small buttons share the row's width equally through flex1. The button with the count
 * is the one that has a handler.
 */
function Raised() {
  const [presses, setPresses] = useState(0);
  return (
    <View style={AppStyles.gapSml}>
      <View style={[AppStyles.row, AppStyles.gapExtraSml]}>
        <RaisedButton containerStyle={AppStyles.flex1} icon="IconV2Send" label="Send" small />
        <RaisedButton containerStyle={AppStyles.flex1} icon="IconV2Swap" label="Swap" small />
        <RaisedButton containerStyle={AppStyles.flex1} icon="IconV2Request" label="Request" small />
      </View>
      <RaisedButton label={`Pressed ${presses} times`} onPress={() => setPresses(presses + 1)} testID="raised" />
      <RaisedButton icon="IconChevronRight" iconPosition="right" isDisabled label="Exchange" />
      <RaisedButton isLoading label="Deposit" />
    </View>
  );
}

/**
 * The label doubles as value, as in { label: 'Planned', value: 'Planned' }, so the labels must be
 * unique.
 */
const segments = ['All', 'Planned', 'Requests', 'Transactions', 'Received'].map((label) => ({ label, value: label }));

function Segments() {
  // Has to equal the value of a segment, or none would be marked at the start.
  const [active, setActive] = useState('All');
  return <SegmentButtons activeButton={active} buttons={segments} onItemPress={({ value }) => setActive(value)} />;
}

export const examples: Examples = {
  'One of several': Radio,
  'On or off': Check,
  'Raised buttons': Raised,
  Sections: Segments,
};
