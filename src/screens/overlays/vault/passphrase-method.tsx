/*
 * Joins the password panel to the vault: a submitted password goes to `sign` as the encryption
 * key, together with the panel's own way to retry.
 */
import { Localize } from '#/base/localize';
import { PasswordPanel } from '#/screens/overlays/password-panel';
import { AuthMethods } from '#/services/signing/signature';
import { useMethods } from './methods-context';

/** Asks for the account's own password. */
export function PassphraseMethod() {
  // `useMethods` throws without a provider, so this must be rendered inside the vault's context.
  const { preferredSigner, purpose, isSigning, sign, dismiss } = useMethods();
  return (
    <PasswordPanel
      account={preferredSigner}
      button={{ label: Localize.t('global.sign'), testID: 'sign-button' }}
      isBusy={isSigning}
      onCancel={dismiss}
      onSubmit={(encryptionKey, onRetry) => void sign(AuthMethods.PASSPHRASE, { encryptionKey, onRetry })}
      purpose={purpose}
      testID="passphrase-method"
      title={Localize.t('global.signing')}
    />
  );
}
