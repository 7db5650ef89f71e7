/**
 * Shows in which role the selected account signs.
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

/** Returns the caption above the account picker. */
export function signerLabel(payload: Payload): string {
  const isForOthers = payload.isPseudoTransaction() || payload.isMultiSign();
  return Localize.t(isForOthers ? 'global.signAs' : 'global.signWith');
}

/** Uses the balance that the app has stored. The ledger is asked after the slide. */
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

/** Shows for which account the signer signs, if it is another one. */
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
