/**
 * Marks views that say something by their ground alone, such as a dot: a system that forces its own colours takes all grounds
 * away but these.
 */
const mark = (kind: 'full' | 'empty'): object => ({ dataSet: { shape: kind } });

export const shape = { full: mark('full'), empty: mark('empty') };
