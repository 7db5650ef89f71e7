/**
 * What can be done with an account, in a word and a small icon.
 */
import type { ImageName } from '#/app/theme';
import { AccessLevels } from '#/base/enums';
import { Localize } from '#/base/localize';
import type { Account } from '#/storage/models/account';

type Subject = Pick<Account, 'address' | 'label' | 'accessLevel' | 'regularKey'>;

export interface AccountAccess {
  text: string;
  icon: ImageName;
}

/** `listed` are the accounts shown beside it, `signable` those that the app can sign for. */
export function accessOf(account: Subject, listed: readonly Subject[], signable: readonly Subject[]): AccountAccess {
  const owner = listed.find(({ regularKey }) => regularKey === account.address);
  if (owner?.label) return { text: `${Localize.t('account.regularKeyFor')} ${owner.label}`, icon: 'IconKey' };
  if (!signable.some(({ address }) => address === account.address)) {
    return { text: Localize.t('account.readOnly'), icon: 'IconLock' };
  }
  const isByRegularKey = account.accessLevel === AccessLevels.Readonly;
  return { text: Localize.t('account.fullAccess'), icon: isByRegularKey ? 'IconKey' : 'IconCornerLeftUp' };
}
