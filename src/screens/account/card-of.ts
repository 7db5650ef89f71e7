import type { TangemCard } from '#/base/card';
import { isOnCard } from '#/base/enums';
import type { Account } from '#/storage/models/account';

/** Returns the data of the card that has the account's key, or `undefined` when the key isn't on a card. */
export const cardOf = (account: Account): TangemCard | undefined =>
  isOnCard(account) ? (account.additionalInfo as TangemCard | undefined) : undefined;
