/*
 * Shows the swipe button in its states and colours, with one example that records what the button
 * reports. There, callbacks append a word for each event to a list in local state, and the list is
 * printed below the button. The two texts below it also act as switches, for the disabled and the
 * loading state. The other examples pass no callbacks, so swiping them records nothing.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { SwipeButton } from '#/ui/kit';
import type { Examples } from '../show-examples';

/** Shows the events that the control has reported. */
function Reporting() {
  const [report, setReport] = useState<string[]>([]);
  // Toggled by a press on the report text itself, which has no visible hint of this.
  const [isDisabled, setIsDisabled] = useState(false);
  const [isLoading, setIsLoading] = useState(false);
  // Builds on the latest list instead of the one from the last draw. If "let go" and "accepted"
  // arrive before the next draw, both are kept. With `[...report, line]` the second would
  // overwrite the first.
  const add = (line: string) => setReport((lines) => [...lines, line]);
  return (
    <View style={AppStyles.gapExtraSml}>
      <SwipeButton
        accessibilityLabel="Accept"
        isDisabled={isDisabled}
        isLoading={isLoading}
        label="Slide to accept"
        onPanResponderGrant={() => add('taken')}
        onPanResponderRelease={() => add('let go')}
        onSwipeSuccess={() => add('accepted')}
        shouldResetAfterSuccess
        testID="thumb"
      />
      <Text onPress={() => setIsDisabled(!isDisabled)} style={AppStyles.subtext} testID="report">
        {report.join(', ') || 'Nothing yet'}
      </Text>
      <Text onPress={() => setIsLoading(!isLoading)} style={AppStyles.subtext} testID="work">
        {isLoading ? 'End the work' : 'Begin to work'}
      </Text>
    </View>
  );
}

export const examples: Examples = {
  'Slide it': Reporting,
  Green: () => <SwipeButton accessibilityLabel="Send" label="Slide to send" secondary />,
  'On the colour of a network': () => (
    <View style={AppStyles.gapExtraSml}>
      {['#ffffff', '#FF884B', '#000000'].map((color) => (
        <SwipeButton key={color} color={color} label="Slide to accept" />
      ))}
    </View>
  ),
  'Disabled and at work': () => (
    <View style={AppStyles.gapExtraSml}>
      <SwipeButton isDisabled label="Slide to accept" />
      <SwipeButton isLoading label="Slide to accept" />
      <SwipeButton color="#FFFD74" isLoading label="Slide to accept" />
    </View>
  ),
  'A long label': () => <SwipeButton label="Zum Annehmen und Unterschreiben schieben" />,
};
