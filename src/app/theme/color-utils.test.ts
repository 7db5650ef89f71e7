/*
 * Checks the colour functions with tables of inputs and exact results, so even capital and small
 * digits count.
 */
import { expect, test } from 'vitest';
import { ColorUtils } from './color-utils';

const { ColorLuminance, HexToRgbA, TextContrast, WithLightness } = ColorUtils;

// Each channel is changed by its own share and then kept between 0 and 255. With the factor 2, 128
// becomes 128 + 256 = 384, which is cut to 255. The last row has neither "#" nor a factor: its
// digits are doubled and the default 0 changes nothing.
test.each([
  ['#606885', -0.75, '#181a21'],
  ['#ffffff', -0.5, '#808080'],
  ['#808080', 2, '#ffffff'],
  ['abc', undefined, '#aabbcc'],
])('makes %s lighter by %s: %s', (hex, factor, expected) => expect(ColorLuminance(hex, factor)).toBe(expected));

test.each([
  ['#0030CF', 0.78, '#8fa9ff'],
  ['#ff0000', 0.25, '#800000'],
  ['#808080', 1, '#ffffff'],
])('gives %s the lightness %s: %s', (hex, lightness, expected) => expect(WithLightness(hex, lightness)).toBe(expected));

test.each([
  ['#0030CF', 0.7, 'rgba(0,48,207,0.7)'],
  ['#fff', 0.5, 'rgba(255,255,255,0.5)'],
])('makes %s transparent by %s: %s', (hex, alpha, expected) => expect(HexToRgbA(hex, alpha)).toBe(expected));

test.each([
  ['#fff', 'dark'],
  ['#ffffff', 'dark'],
  ['#0030CF', 'light'],
])('text on %s must be %s', (hex, expected) => expect(TextContrast(hex)).toBe(expected));

// Four digits fit neither the short nor the long form.
test.each(['fff', '#ffff', 'transparent'])('throws for %s', (text) => {
  expect(ColorUtils.IsHex(text)).toBe(false);
  expect(() => HexToRgbA(text, 1)).toThrow(`HexToRgbA: ${text} is not a valid hex value!`);
  expect(() => TextContrast(text)).toThrow(`TextContrast: ${text} is not a valid hex value!`);
});
