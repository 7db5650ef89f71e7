/**
 * A row, inside a card, for an account that has another account of the user as its regular key.
 */
import { StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import type { Account } from '#/storage/models/account';
import { AddressText, IconTile, ListRow } from '#/ui/kit';
import { AccountFact } from './account-fact';

interface RegularKeyOwnerProps {
  account: Account;
  onPress?: () => void;
}

export function RegularKeyOwner({ account, onPress }: RegularKeyOwnerProps) {
  return (
    <ListRow
      onPress={onPress}
      picture={<IconTile name="IconAccount" size={35} />}
      style={styles.row}
      subtitle={<AddressText>{account.address}</AddressText>}
      testID={`regular-key-${account.address}`}
      title={account.label}
      titleEnd={account.hidden ? <AccountFact icon="IconEyeOff" text={Localize.t('global.hidden')} /> : undefined}
    />
  );
}

// The card has a padding of its own.
const styles = StyleService.create({ row: { paddingVertical: 0 } });
