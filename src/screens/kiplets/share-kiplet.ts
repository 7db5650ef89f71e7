/*
 * Opens the share dialog of the system with a link to one kiplet, and ignores a rejected share.
 */
import { Share } from 'react-native';
import { HOSTNAME } from '#/base/endpoints';
import { quote } from '#/base/foreign-text';

export function shareKiplet({ identifier, title }: { identifier: string; title?: string }): void {
  Share.share({ title: title && quote(title), message: `https://${HOSTNAME}/detect/kiplet:${identifier}` }).catch(
    () => {},
  );
}
