/**
 * The times after which the app can lock itself, in minutes.
 */
import { Localize } from '#/base/localize';

const delays = [
  [0, 0, 'seconds'],
  [1, 1, 'minute'],
  [5, 5, 'minutes'],
  [10, 10, 'minutes'],
  [15, 15, 'minutes'],
  [30, 30, 'minutes'],
  [60, 1, 'hour'],
  [4 * 60, 4, 'hours'],
  [8 * 60, 8, 'hours'],
  [24 * 60, 1, 'day'],
  [7 * 24 * 60, 1, 'week'],
] as const;

export const lockDelays = (): { value: number; title: string }[] =>
  delays.map(([value, count, unit]) => ({ value, title: `${count} ${Localize.t(`global.${unit}`)}` }));
