/**
 * The picture of the other party.
 */

import { StyleService } from '#/app/theme';
import { WebLinks } from '#/base/endpoints';
import { Localize } from '#/base/localize';
import { FallbackTransaction } from '#/ledger/model/transaction';
import type { LedgerEvent } from '#/screens/events/view-event';
import { ContactRepository } from '#/storage/repositories';
import { Avatar } from '#/ui/kit';

interface AvatarBlockProps {
  /**
   * While the name is still being looked up, this is `undefined`, and the picture has no badge of
   * approval.
   */
  address: string;
  /** `true` if the backend has verified the owner of the account. */
  isApproved?: boolean;
  item: LedgerEvent;
}

/**
 * Approval comes first: the check mark replaces the orange flask, even for a
 * `FallbackTransaction`. Only the check mark has a label.
 */
export function AvatarBlock({ address, isApproved, item }: AvatarBlockProps) {
  // An address among the contacts asks for a different picture than other addresses do. The empty
  // second argument means that no destination tag is given.
  const file = ContactRepository.exist(address, '') ? '_180_51.png?contact=true' : '_180_50.png';
  const isUnknown = item instanceof FallbackTransaction;
  return (
    <Avatar
      badge={isApproved ? 'IconCheckKelvo' : isUnknown ? 'IconFlaskConical' : undefined}
      badgeColor={!isApproved && isUnknown ? StyleService.value('$orange') : undefined}
      badgeLabel={isApproved ? Localize.t('global.verified') : undefined}
      border
      size={40}
      source={{ uri: `${WebLinks.AvatarURL}/${address}${file}` }}
    />
  );
}
