/**
 * Asks which of two keys signs: the account's own key or its regular key.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { Truncate } from '#/base/strings';
import { AnimatedDialog, Button, RadioButton, SheetHeader } from '#/ui/kit';
import { useMethods } from './methods-context';
import { styles } from './styles';

/**
 * Keeps the choice local while people compare the keys, and signs nothing itself. The sign button
 * hands the chosen account to `onPreferredSignerSelect`, which makes the overlay replace this step
 * with the method that unlocks that account.
 */
export function SelectSigner() {
  const { signer, signerDelegate, preferredSigner, onPreferredSignerSelect, dismiss } = useMethods();
  // Only the first render reads `preferredSigner`, so the preselected button is the overlay's
  // suggestion, and a press on another one lasts until this step closes.
  const [selectedSigner, setSelectedSigner] = useState(preferredSigner);
  // Either account can be `undefined` in the context. Dropping the gaps here keeps the rows and
  // `signersCount` in agreement: two accounts give 2, one gives 1.
  const signers = [signer, signerDelegate].filter((account) => account !== undefined);
  return (
    <AnimatedDialog containerStyle={styles.dialog} onStartShouldSetResponder={() => true}>
      <SheetHeader
        button={{ label: Localize.t('global.cancel'), onPress: dismiss, testID: 'cancel-button' }}
        title={Localize.t('global.signing')}
      />
      <Text style={[AppStyles.p, styles.question]}>
        {Localize.t('account.thereAreAccountsEligibleToSign', { signersCount: signers.length })}
      </Text>
      <View role="radiogroup" style={styles.signers}>
        {signers.map((account) => (
          <RadioButton
            checked={account.address === selectedSigner.address}
            key={account.address}
            label={account.label}
            labelSmall={Truncate(account.address, 22)}
            onPress={setSelectedSigner}
            style={styles.signer}
            testID={`signer-${account.address}`}
            value={account}
          />
        ))}
      </View>
      <Button
        label={Localize.t('global.sign')}
        onPress={() => onPreferredSignerSelect(selectedSigner)}
        rounded
        style={styles.signButton}
        testID="sign-button"
      />
    </AnimatedDialog>
  );
}
