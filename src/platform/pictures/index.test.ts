/*
 * Checks that picture names and SVG files match in both directions, that dark variants are
 * recoloured, and that unknown names give nothing.
 */
import { readdirSync } from 'node:fs';
import { expect, test } from 'vitest';
import { pictureAddress } from './index';
import { pictures } from './names';

const svg = (name: string) => decodeURIComponent(pictureAddress(name) ?? '');

test('each picture has a file, and each file belongs to a picture', () => {
  for (const name of Object.keys(pictures)) expect(svg(name), name).toContain('<svg');

  // Dark variants are entries that name another picture's file, so they count as uses of that
  // file.
  const used = new Set(
    Object.values(pictures).map((picture) => (typeof picture === 'string' ? picture : picture.dark)),
  );
  const files = readdirSync(import.meta.dirname).filter((file) => file.endsWith('.svg'));
  expect(files.filter((file) => !used.has(file.replace('.svg', '')))).toEqual([]);
});

test('exchanges the light and dark colours of a picture in dark themes', () => {
  expect(svg('kelvo_logo')).toContain('#0b1020');
  expect(svg('kelvo_logo_light')).not.toContain('#0b1020');
  expect(svg('phones_dark')).not.toBe(svg('phones_light'));
});

// Only one `_light` ending is removed, and names inherited from `Object.prototype` must not pass
// as pictures.
test.each(['icon_lock_light_light', 'phones', 'constructor', 'toString_light'])(
  'finds no picture with the name %s',
  (name) => {
    expect(pictureAddress(name)).toBeUndefined();
  },
);
