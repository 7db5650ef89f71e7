import { Share } from 'react-native';
import { Localize } from '#/base/localize';

/** A sheet that was closed, or can't be had, leaves nothing to tell. */
export function shareAddress(address: string): void {
  Share.share({ title: Localize.t('home.shareAccount'), message: address }).catch(() => {});
}
