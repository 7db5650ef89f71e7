/**
 * Transactions that allow others to sign for an account or to pay into it.
 */
import { Localize } from '#/base/localize';
import { type Explanation, line } from '#/ledger/model/explanation';
import { AccountID, AuthorizeCredentials } from '#/ledger/model/fields';
import { transaction } from '#/ledger/model/transaction';

export class SetRegularKey extends transaction('SetRegularKey', { RegularKey: AccountID }) {}

export const SetRegularKeyInfo: Explanation<SetRegularKey> = {
  // The transaction has no separate field for a removal: a missing `RegularKey` means that the
  // current key is removed. `lines` makes the same distinction, so both must change together.
  label: ({ RegularKey }) => Localize.t(RegularKey ? 'events.setRegularKey' : 'events.removeRegularKey'),
  lines: ({ RegularKey: regularKey }) => [
    line('events.thisIsAnSetRegularKeyTransaction'),
    regularKey
      ? line('events.itSetsAccountRegularKeyTo', { regularKey })
      : line('events.itRemovesTheAccountRegularKey'),
  ],
  // After a removal there is no other side, and the address is `undefined`.
  end: ({ RegularKey }) => ({ address: RegularKey }),
};

export class DepositPreauth extends transaction('DepositPreauth', {
  Authorize: AccountID,
  Unauthorize: AccountID,
  AuthorizeCredentials,
  UnauthorizeCredentials: AuthorizeCredentials,
}) {}

export const DepositPreauthInfo: Explanation<DepositPreauth> = {
  // Granting is tested before withdrawing, so a transaction with both kinds of fields gets the
  // label for granting. Without any of the four, the label stays neutral.
  label({ Authorize, Unauthorize, AuthorizeCredentials, UnauthorizeCredentials }) {
    if (Authorize || AuthorizeCredentials) return Localize.t('events.authorizeDeposit');
    if (Unauthorize || UnauthorizeCredentials) return Localize.t('events.unauthorizeDeposit');
    return Localize.t('events.depositPreauth');
  },

  lines: ({ Authorize, Unauthorize, AuthorizeCredentials, UnauthorizeCredentials }) => [
    line('events.itAuthorizesSendingPaymentsToThisAccount', { address: Authorize }),
    line('events.itRemovesAuthorizesSendingPaymentsToThisAccount', { address: Unauthorize }),
    AuthorizeCredentials && line('events.preauthorizeCredentials'),
    credentialsText(AuthorizeCredentials),
    UnauthorizeCredentials && line('events.unauthorizeCredentials'),
    credentialsText(UnauthorizeCredentials),
  ],

  // Credentials name no single account, so a transaction that only has those gives an `undefined`
  // address.
  end: ({ Authorize, Unauthorize }) => ({ address: Authorize ?? Unauthorize }),
};

/**
 * Joins issuer and type with a colon, and the pairs with commas: issuers A and B with types X and
 * Y give "A:X,B:Y". Without credentials the result is `undefined`, not an empty text. `lines` can
 * use this constant although it is defined further down, because it only runs after the module has
 * loaded.
 */
const credentialsText = (credentials: DepositPreauth['AuthorizeCredentials']) =>
  credentials?.map(({ Issuer, CredentialType }) => [Issuer, CredentialType].join(':')).join(',');
