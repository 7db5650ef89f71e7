import { Linking } from 'react-native';
import { Localize } from '#/base/localize';
import { tell } from './questions';

/** Opens a page in the browser, or tells people that it can't be opened. */
export const openAddress = (url: string): Promise<void> =>
  Linking.openURL(url).catch(() => tell(Localize.t('global.error'), Localize.t('global.cannotOpenLink')));
