/**
 * In which role the chosen account signs.
 */
import { Localize } from '#/base/localize';
import type { SignableTransaction } from '#/ledger/model/factory';
import { AccountElement } from '#/screens/components/account-element/account-element';
import type { Payload } from '#/services/payload/payload';
import type { Account } from '#/storage/models/account';
import { FormField } from '#/ui/kit';

/** The caption over the account. */
export function signerLabel(payload: Payload): string {
  const isForOthers = payload.isPseudoTransaction() || payload.isMultiSign();
  return Localize.t(isForOthers ? 'global.signAs' : 'global.signWith');
}

/** For whom it signs, when that isn't itself. */
export function SignForAccount({ transaction, source }: { transaction: SignableTransaction; source: Account }) {
  const { Account } = transaction;
  if (!Account || Account === source.address) return null;
  return (
    <FormField caption={Localize.t('global.signFor')}>
      <AccountElement address={Account} />
    </FormField>
  );
}
