/**
 * Short vibrations, on devices that can vibrate.
 */
const pulses: Record<string, number[]> = {
  impactLight: [10],
  impactHeavy: [30],
  notificationSuccess: [15, 80, 15],
  notificationError: [30, 60, 30, 60, 30],
};

export const HapticFeedbackModule = {
  trigger(kind: string): void {
    navigator.vibrate?.(pulses[kind] ?? [10]);
  },
};
