/**
 * The fonts of the app and their sizes, which grow with the width of the screen.
 */
import { Platform } from 'react-native';
import { AppSizes } from './sizes';

const ios = Platform.OS === 'ios';

export const scaleFontSize = (size: number) => (AppSizes.screen.width / (ios ? 350 : 400)) * size;

/**
 * Never add a `fontWeight`, because each family has a single weight. The last names are used for letters that a family
 * doesn't have.
 */
const families = {
  family: ios ? 'ProximaNova-Regular' : 'Proxima Nova Regular, sans-serif',
  familyBold: ios ? 'ProximaNova-Bold' : 'Proxima Nova Bold, sans-serif',
  familyExtraBold: ios ? 'ProximaNova-Extrabld' : 'Proxima Nova Extrabold, sans-serif',
  // Few devices have a monospace font with Japanese or Chinese letters.
  familyMono: 'UbuntuMono-Regular, "Proxima Nova Regular", monospace',
  familyMonoBold: 'UbuntuMono-Bold, "Proxima Nova Bold", monospace',
};

const base = { size: scaleFontSize(15), lineHeight: 25, ...families };
const heading = (size: number) => ({ ...base, size: scaleFontSize(size), family: families.familyExtraBold });

export const AppFonts = {
  scaleFontSize,
  base,
  small: { size: scaleFontSize(12), family: families.family },
  subtext: { size: scaleFontSize(14), family: families.family },
  p: { ...base, size: scaleFontSize(16) },
  pb: { ...base, size: scaleFontSize(16), family: families.familyBold },
  h1: heading(40),
  h2: heading(35),
  h3: heading(30),
  h4: heading(25),
  h5: heading(20),
};
