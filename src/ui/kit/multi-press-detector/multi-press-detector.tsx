import { type ReactNode, useRef } from 'react';
import { type GestureResponderEvent, Pressable } from 'react-native';

interface MultiPressDetectorProps {
  /** The number of presses that are needed. */
  pressThreshold: number;
  onMultiPress: () => void;
  children?: ReactNode;
}

/** The longest time between two of the presses, in milliseconds. */
const pauseMs = 500;

/** Stops a double click from selecting a word, because a click that selects text doesn't count as a press. */
const selectNothing = {
  onMouseDown: (event: { detail: number; preventDefault(): void }) => {
    if (event.detail > 1) event.preventDefault();
  },
};

/** Calls `onMultiPress` after several quick presses. It is for things that people shouldn't find by chance. */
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
