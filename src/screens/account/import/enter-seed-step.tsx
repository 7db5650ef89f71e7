/**
 * Asks for a family seed or a private key, which people can type or scan.
 */

import { useState } from 'react';
import { View } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { describeFailure } from '#/base/failure';
import { Localize } from '#/base/localize';
import { asFirst } from '#/platform/navigation/elements';
import { StepFrame } from '#/screens/account/steps/step-frame';
import type { Secret } from '#/services/links/read-text';
import { StringType } from '#/services/links/string-type';
import { Button, SettingsRow, TextInput } from '#/ui/kit';
import { accountOfSeed, type Curve, hasChoiceOfCurve } from './secret-forms';
import { styles } from './styles';
import { useImport } from './use-import';

/**
 * Holds the secret, the curve and the visibility in local state and passes nothing to the wizard
 * until `next` runs. Typing only filters characters, so a malformed secret shows up when
 * `accountOfSeed` throws there.
 */
export function EnterSeedStep() {
  const { alternativeSeedAlphabet, setImportedAccount, goNext } = useImport();
  const [secret, setSecret] = useState('');
  // The choice outlives the row that offers it: when `hasChoiceOfCurve` turns false the row
  // disappears, but `next` still passes the last curve.
  const [curve, setCurve] = useState<Curve>('secp256k1');
  const [isVisible, setIsVisible] = useState(false);
  // `as const` keeps the translation keys as literal types instead of widening them to `string`.
  const [question, placeholder] = alternativeSeedAlphabet
    ? (['account.toTurnYourSecretIntoXrplLedgerAccountPleaseEnterYourSecret', 'account.enterSecret'] as const)
    : (['account.pleaseProvideFamilySeed', 'account.pleaseEnterYourFamilySeed'] as const);

  // Sets the field directly, without the character filter of `onChangeText`. A scan with neither a
  // seed nor a private key, such as a mnemonic, leaves the field as it was.
  const takeScanned = (scanned: Secret) => {
    if ('familySeed' in scanned) setSecret(scanned.familySeed);
    if ('hexPrivateKey' in scanned) setSecret(scanned.hexPrivateKey);
  };
  const chooseCurve = () => {
    Navigator.push(AppScreens.Global.Picker, {
      title: Localize.t('global.curve'),
      description: Localize.t('global.selectCurve'),
      items: [
        { value: 'secp256k1', title: `secp256k1 (${Localize.t('global.default')})` },
        { value: 'ed25519', title: 'ed25519' },
      ],
      selected: curve,
      // The picker reports back through this callback, so the curve changes only when an item is
      // selected.
      onSelect: ({ value }: { value: Curve }) => setCurve(value),
    });
  };
  const next = () => {
    try {
      // Derives the account before the wizard hears of it. If that throws, the wizard keeps its
      // old account, and the typed text stays in the field for correction.
      setImportedAccount(accountOfSeed(secret, curve, alternativeSeedAlphabet?.alphabet));
    } catch (refusal) {
      Prompt(Localize.t('global.error'), describeFailure(refusal));
      return;
    }
    // Has to follow `setImportedAccount`, because the wizard now checks the address stored there
    // against the app's accounts or the account being upgraded.
    goNext('ConfirmPublicKey');
  };
  return (
    <StepFrame name="enter-seed" next={{ onPress: next }} question={Localize.t(question)}>
      <TextInput
        {...asFirst()}
        inputStyle={secret ? styles.secret : undefined}
        keyboardType={isVisible ? 'visible-password' : 'default'}
        onChangeText={(text) => setSecret(text.replace(/[^a-z0-9]/gi, ''))}
        onScannerRead={takeScanned}
        placeholder={Localize.t(placeholder)}
        scannerType={StringType.XrplSecret}
        secureTextEntry={!isVisible}
        showScanner
        testID="seed-input"
        value={secret}
      />
      <View style={styles.visibility}>
        <Button
          icon={isVisible ? 'IconEyeOff' : 'IconEye'}
          iconSize={12}
          isDisabled={!secret}
          label={Localize.t(isVisible ? 'account.hideSecret' : 'account.showSecret')}
          light
          onPress={() => setIsVisible(!isVisible)}
          roundedSmall
        />
      </View>
      {hasChoiceOfCurve(secret) && (
        <SettingsRow label={Localize.t('account.keypairType')} onPress={chooseCurve} value={curve} />
      )}
    </StepFrame>
  );
}
