/**
 * Marks views whose background has a meaning, such as a coloured dot. Systems that force their own colours remove all
 * other backgrounds.
 */
const mark = (kind: 'full' | 'empty'): object => ({ dataSet: { shape: kind } });

export const shape = { full: mark('full'), empty: mark('empty') };
