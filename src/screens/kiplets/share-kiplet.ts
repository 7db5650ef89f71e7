import { Share } from 'react-native';
import { HOSTNAME } from '#/base/endpoints';

export function shareKiplet({ identifier, title }: { identifier: string; title?: string }): void {
  Share.share({ title, message: `https://${HOSTNAME}/detect/kiplet:${identifier}` }).catch(() => {});
}
