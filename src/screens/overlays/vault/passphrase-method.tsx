/**
 * Asks for the account's own password.
 */
import { useEffect, useRef, useState } from 'react';
import { Text } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { afterInteractions } from '#/platform/interactions';
import { SecretPanel } from '#/screens/components/secret-panel/secret-panel';
import { AuthMethods } from '#/services/signing/signature';
import { Button, PasswordInput, Spacer } from '#/ui/kit';
import { useMethods } from './methods-context';
import { styles } from './styles';

export function PassphraseMethod() {
  const { preferredSigner, purpose, isSigning, sign, dismiss } = useMethods();
  const [passphrase, setPassphrase] = useState('');
  const field = useRef<PasswordInput>(null);

  useEffect(() => {
    const opening = afterInteractions(() => field.current?.focus());
    return () => opening.cancel();
  }, []);

  const submit = () => {
    field.current?.blur();
    void sign(AuthMethods.PASSPHRASE, { encryptionKey: passphrase, onRetry: () => field.current?.retry() });
  };
  return (
    <SecretPanel onCancel={dismiss} purpose={purpose} testID="passphrase-method" title={Localize.t('global.signing')}>
      <Text style={[AppStyles.p, styles.question]}>
        {Localize.t('account.PleaseEnterYourPasswordForAccount')}
        <Text style={styles.account}>{` "${preferredSigner.label}"`}</Text>
      </Text>
      <Spacer size={40} />
      <PasswordInput
        editable={!isSigning}
        isForgottenByLock
        onChange={setPassphrase}
        onSubmit={() => passphrase && !isSigning && submit()}
        placeholder={Localize.t('account.enterPassword')}
        ref={field}
        testID="passphrase-input"
      />
      <Spacer size={40} />
      <Button
        isDisabled={!passphrase}
        isLoading={isSigning}
        label={Localize.t('global.sign')}
        onPress={submit}
        testID="sign-button"
      />
    </SecretPanel>
  );
}
