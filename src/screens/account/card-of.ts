import type { Card } from '#/base/card';
import { AccountTypes } from '#/base/enums';
import type { Account } from '#/storage/models/account';

/** What the card told that holds the account's key. Nothing for other accounts. */
export const cardOf = ({ type, additionalInfo }: Account): Card | undefined =>
  type === AccountTypes.Tangem ? (additionalInfo as Card | undefined) : undefined;
