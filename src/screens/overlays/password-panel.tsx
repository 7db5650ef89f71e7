/**
 * Asks for the password of one account.
 */
import { useEffect, useRef, useState } from 'react';
import { Text } from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { afterInteractions } from '#/platform/interactions';
import { SecretPanel, type SecretPanelProps } from '#/screens/components/secret-panel/secret-panel';
import type { Account } from '#/storage/models/account';
import { Button, type ButtonProps, PasswordInput, Spacer } from '#/ui/kit';

/**
 * The caller can't pass `children`, because this panel fills the `SecretPanel` itself. The other
 * props of that panel go through unchanged.
 */
interface PasswordPanelProps extends Omit<SecretPanelProps, 'children'> {
  account: Account;
  button: Pick<ButtonProps, 'label' | 'testID'>;
  /** `true` while a password is being checked or used. */
  isBusy: boolean;
  /** `onRetry` clears the field for another try. */
  onSubmit: (password: string, onRetry: () => void) => void;
}

export function PasswordPanel({ account, button, isBusy, onSubmit, ...panel }: PasswordPanelProps) {
  // A copy of what the field reports. It enables the button and is what gets submitted, while
  // focus, blur and retry go through the ref.
  const [password, setPassword] = useState('');
  const field = useRef<PasswordInput>(null);

  // The focus waits for running interactions, such as the opening animation. Cancelling on unmount
  // keeps a late callback from running after the panel has gone.
  useEffect(() => {
    const opening = afterInteractions(() => field.current?.focus());
    return () => opening.cancel();
  }, []);

  // Has no checks of its own. The button is disabled while the password is empty, and the
  // keyboard's submit key tests for an empty password and a running check before it calls this.
  const submit = () => {
    field.current?.blur();
    onSubmit(password, () => field.current?.retry());
  };
  return (
    <SecretPanel {...panel}>
      <Text style={[AppStyles.p, styles.question]}>
        {Localize.t('account.PleaseEnterYourPasswordForAccount')}
        <Text style={AppStyles.colorBlue}>{` "${account.label}"`}</Text>
      </Text>
      <Spacer size={40} />
      <PasswordInput
        editable={!isBusy}
        isForgottenByLock
        onChange={setPassword}
        onSubmit={() => password && !isBusy && submit()}
        placeholder={Localize.t('account.enterPassword')}
        ref={field}
        testID="passphrase-input"
      />
      <Spacer size={40} />
      <Button {...button} isDisabled={!password} isLoading={isBusy} onPress={submit} />
    </SecretPanel>
  );
}

/**
 * Listed after `AppStyles.p`, so its colour wins. The nested account label sets its own blue on
 * top.
 */
const styles = StyleService.create({ question: { alignSelf: 'stretch', color: '$textSecondary' } });
