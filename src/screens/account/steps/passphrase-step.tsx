/**
 * Asks for a password for one account. The text isn't trimmed or changed, because the vault would not open with another
 * one.
 */
import { useContext, useRef, useState } from 'react';
import { View } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { sameOnAllKeyboards } from '#/platform/modules/vault-cipher';
import { useAnnouncement } from '#/screens/components/use-announcement';
import { PasswordInput } from '#/ui/kit';
import { StepFrame } from './step-frame';
import { StepsContext } from './steps-context';

const shortest = 8;

export function PassphraseStep() {
  const { setPassphrase, goNext } = useContext(StepsContext);
  const [passphrase, setText] = useState({ text: '', isValid: false });
  const [confirmation, setConfirmation] = useState('');
  const repetition = useRef<PasswordInput>(null);
  const question = Localize.t('account.pleaseEnterSafePassword');
  // The focus starts in the field, so a screen reader would skip the question. The field alone sounds as if it asked
  // for an existing password.
  useAnnouncement(question);

  const next = () => {
    if (sameOnAllKeyboards(passphrase.text) !== sameOnAllKeyboards(confirmation)) {
      Prompt(Localize.t('global.error'), Localize.t('account.passwordConfirmNotMatch'));
      return;
    }
    setPassphrase(passphrase.text);
    goNext('LabelStep');
  };
  return (
    <StepFrame name="passphrase" next={{ isDisabled: !passphrase.isValid, onPress: next }} question={question}>
      <PasswordInput
        autoFocus
        minLength={shortest}
        onChange={(text, isValid) => setText({ text, isValid })}
        onSubmit={() => passphrase.isValid && repetition.current?.focus()}
        placeholder={Localize.t('account.enterPassword')}
        testID="passphrase-input"
        validate
      />
      <View style={AppStyles.paddingTopSml}>
        <PasswordInput
          editable={passphrase.isValid}
          onChange={setConfirmation}
          placeholder={Localize.t('account.repeatPassword')}
          ref={repetition}
          selectTextOnFocus={passphrase.isValid}
          testID="passphrase-confirm-input"
        />
      </View>
    </StepFrame>
  );
}
