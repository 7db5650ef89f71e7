/**
 * Changes and compares colours that are written in hexadecimal.
 */

/** Accepts "#" with 3 or 6 digits. */
const isHex = (text: string): boolean => /^#([\da-f]{3}){1,2}$/i.test(text);

/** Returns red, green and blue. */
function channels(hex: string, caller: string): number[] {
  if (!isHex(hex)) throw new Error(`${caller}: ${hex} is not a valid hex value!`);
  return readDigits(hex.slice(1));
}

function readDigits(digits: string): number[] {
  const full = digits.length < 6 ? [...digits.slice(0, 3)].map((digit) => digit + digit).join('') : digits;
  return [full.slice(0, 2), full.slice(2, 4), full.slice(4, 6)].map((pair) => Number.parseInt(pair, 16));
}

function writeHex(channels: number[]): string {
  return `#${channels.map((channel) => Math.round(channel).toString(16).padStart(2, '0')).join('')}`;
}

export const ColorUtils = {
  /** Use it for colours from outside, because the other functions throw for invalid ones. */
  IsHex: isHex,

  /** Makes a colour lighter. A negative factor makes it darker: -0.3 means 30 % darker. */
  ColorLuminance(hex: string, factor = 0): string {
    const values = readDigits(hex.replace(/[^\da-f]/gi, ''));
    return writeHex(values.map((channel) => Math.min(Math.max(channel + channel * factor, 0), 255)));
  },

  /** Returns the colour with another lightness from 0 to 1. Its hue and saturation stay the same. */
  WithLightness(hex: string, lightness: number): string {
    const values = channels(hex, 'WithLightness').map((channel) => channel / 255);
    const [lowest, highest] = [Math.min(...values), Math.max(...values)];
    const range = highest - lowest;
    const strength = range && range / (1 - Math.abs(highest + lowest - 1));
    const newRange = strength * (1 - Math.abs(2 * lightness - 1));
    const shifted = values.map((value) => lightness + (range && newRange * ((value - lowest) / range - 0.5)));
    return writeHex(shifted.map((value) => value * 255));
  },

  HexToRgbA(hex: string, alpha: number): string {
    return `rgba(${channels(hex, 'HexToRgbA').join(',')},${alpha})`;
  },

  /** Tells whether dark or light text is easier to read on this colour. */
  TextContrast(hex: string): 'dark' | 'light' {
    const [red = 0, green = 0, blue = 0] = channels(hex, 'TextContrast');
    return Math.round((299 * red + 587 * green + 114 * blue) / 1000) > 125 ? 'dark' : 'light';
  },
};
