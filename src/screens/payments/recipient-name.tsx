/**
 * The name of a recipient, which may arrive late or be unknown.
 */
import { Text } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { LoadingName } from '#/screens/components/account-element/loading-name';
import { useAccountName } from '#/screens/components/use-account-name';
import type { Recipient } from './destination/destination-search';

export function RecipientName({ name, address, tag }: Recipient) {
  // The known name is passed along only if it isn't empty; an empty one counts as unknown.
  const info = useAccountName(address, tag, name ? { name, address } : undefined);
  // No result yet means loading. A result with an empty name gets the "no name found" text
  // instead.
  if (!info) return <LoadingName />;
  return (
    <Text numberOfLines={1} style={AppStyles.pbold}>
      {info.name || Localize.t('global.noNameFound')}
    </Text>
  );
}
