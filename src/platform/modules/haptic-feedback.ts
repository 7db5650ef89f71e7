/**
 * Short vibrations, on devices that can vibrate.
 */
const pulses = {
  impactLight: [10],
  impactHeavy: [30],
  notificationSuccess: [15, 80, 15],
  notificationError: [30, 60, 30, 60, 30],
};

export type HapticKind = keyof typeof pulses;

export const HapticFeedbackModule = {
  trigger(kind: HapticKind): void {
    navigator.vibrate?.(pulses[kind]);
  },
};
