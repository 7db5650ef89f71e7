import { Share } from 'react-native';
import { Localize } from '#/base/localize';

/** Ignores errors: either people have closed the share sheet, or there is none. */
export function shareAddress(address: string): void {
  Share.share({ title: Localize.t('home.shareAccount'), message: address }).catch(() => {});
}
