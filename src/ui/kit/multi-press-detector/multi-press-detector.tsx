import { type ReactNode, useRef } from 'react';
import { type GestureResponderEvent, Pressable } from 'react-native';

interface MultiPressDetectorProps {
  /** How many presses in a row it takes. */
  pressThreshold: number;
  onMultiPress: () => void;
  children?: ReactNode;
}

/** The longest time between two presses of a row. */
const pauseMs = 500;

/** A mouse that presses twice selects a word, and whatever selects something presses nothing. */
const selectNothing = {
  onMouseDown: (event: { detail: number; preventDefault(): void }) => {
    if (event.detail > 1) event.preventDefault();
  },
};

/** Opens what is not meant to be found by chance. */
export function MultiPressDetector({ pressThreshold, onMultiPress, children }: MultiPressDetectorProps) {
  const presses = useRef({ count: 0, last: 0 });

  const press = ({ timeStamp }: GestureResponderEvent) => {
    const { count, last } = presses.current;
    const inRow = timeStamp - last <= pauseMs ? count + 1 : 1;
    const isComplete = inRow >= pressThreshold;
    presses.current = { count: isComplete ? 0 : inRow, last: timeStamp };
    if (isComplete) onMultiPress();
  };

  return (
    <Pressable {...selectNothing} accessibilityRole="button" onPress={press}>
      {children}
    </Pressable>
  );
}
