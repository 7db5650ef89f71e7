/**
 * The picture of an account, by which people recognise its address.
 */
import { WebLinks } from '#/base/endpoints';
import { Localize } from '#/base/localize';
import { Avatar } from '#/ui/kit';

interface AccountAvatarProps {
  address: string;
  /** `true` if the backend has verified who owns the account. */
  isApproved?: boolean;
  size?: number;
}

export function AccountAvatar({ address, isApproved, size }: AccountAvatarProps) {
  return (
    <Avatar
      badge={isApproved ? 'IconCheckKelvo' : undefined}
      badgeLabel={Localize.t('global.verified')}
      border
      size={size}
      source={{ uri: `${WebLinks.AvatarURL}/${address}_180_50.png` }}
    />
  );
}
