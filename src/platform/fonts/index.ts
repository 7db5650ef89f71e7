/**
 * The app's fonts. Whoever measures text needs them loaded first. Those with letters of one width come with the first
 * text that is set in them: few screens have one.
 */
import './fonts.css';

const families = ['Proxima Nova Regular', 'Proxima Nova Bold', 'Proxima Nova Extrabold'];

/** Settles when text can be measured. A font that doesn't arrive is no reason to keep the app from starting. */
export async function loadFonts(): Promise<void> {
  await Promise.allSettled(families.map((family) => document.fonts.load(`16px "${family}"`)));
}
