/**
 * In which role the chosen account signs.
 */
import { AppSizes, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import type { SignableTransaction } from '#/ledger/model/factory';
import { AccountElement } from '#/screens/components/account-element/account-element';
import type { Payload } from '#/services/payload/payload';
import type { Account } from '#/storage/models/account';
import { FormField, InfoMessage } from '#/ui/kit';
import { needsActivation } from './preflight';

interface SignerProps {
  transaction: SignableTransaction;
  source: Account;
}

/** The caption over the account. */
export function signerLabel(payload: Payload): string {
  const isForOthers = payload.isPseudoTransaction() || payload.isMultiSign();
  return Localize.t(isForOthers ? 'global.signAs' : 'global.signWith');
}

/** By what the app knows. At the slide, the ledger is asked. */
export function ActivationNotice({ transaction, source, payload }: SignerProps & { payload: Payload }) {
  if (source.getDetails()?.balance !== 0 || !needsActivation(payload, transaction)) return null;
  return (
    <InfoMessage
      containerStyle={styles.notice}
      label={Localize.t('account.selectedAccountIsNotActivatedPleaseChooseAnotherOne')}
      type="error"
    />
  );
}

/** For whom it signs, when that isn't itself. */
export function SignForAccount({ transaction, source }: SignerProps) {
  const { Account } = transaction;
  if (!Account || Account === source.address) return null;
  return (
    <FormField caption={Localize.t('global.signFor')}>
      <AccountElement address={Account} containerStyle={styles.account} />
    </FormField>
  );
}

const styles = StyleService.create({
  account: { paddingVertical: 0 },
  notice: { marginBottom: AppSizes.paddingMid },
});
