/**
 * Says with a short text and an icon what people can do with an account.
 */
import type { ImageName } from '#/app/theme';
import { AccessLevels, hasOwnKey } from '#/base/enums';
import { Localize, type TranslationKey } from '#/base/localize';
import type { Account } from '#/storage/models/account';

type Subject = Pick<Account, 'address' | 'label' | 'accessLevel' | 'regularKey'>;

interface AccountAccess {
  text: string;
  icon: ImageName;
}

interface LevelTexts {
  name: TranslationKey;
  description: TranslationKey;
}

/** The texts for each access level, where people choose one. */
export const levelTexts: Record<AccessLevels, LevelTexts> = {
  [AccessLevels.Full]: { name: 'account.fullAccess', description: 'account.fullAccessDesc' },
  [AccessLevels.Readonly]: { name: 'account.readOnly', description: 'account.readOnlyDesc' },
};

/**
 * Returns a function for the rows of a list. `listed` are all accounts in the list, `signable` those for which the app
 * can sign.
 */
export function accessAmong(listed: readonly Subject[], signable: readonly Subject[]) {
  const signers = new Set(signable.map(({ address }) => address));
  const owners = new Map<string | undefined, Subject>();
  for (const account of listed) {
    if (!owners.has(account.regularKey)) owners.set(account.regularKey, account);
  }
  return ({ address, accessLevel }: Subject): AccountAccess => {
    const owner = owners.get(address);
    if (owner?.label) return { text: `${Localize.t('account.regularKeyFor')} ${owner.label}`, icon: 'IconKey' };
    if (!signers.has(address)) return { text: Localize.t('account.readOnly'), icon: 'IconLock' };
    return {
      text: Localize.t('account.fullAccess'),
      icon: hasOwnKey({ accessLevel }) ? 'IconCornerLeftUp' : 'IconKey',
    };
  };
}
