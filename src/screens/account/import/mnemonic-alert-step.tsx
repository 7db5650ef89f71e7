/**
 * Warns people who own a lot, before they type their words into a phone.
 */
import { Image, Text, View } from 'react-native';
import { openAddress } from '#/app/dialogs/open-address';
import { AppStyles, StyleService } from '#/app/theme';
import { WebLinks } from '#/base/endpoints';
import { Localize } from '#/base/localize';
import { StepFrame } from '#/screens/account/steps/step-frame';
import { styles as stepStyles } from '#/screens/account/steps/styles';
import { Button } from '#/ui/kit';
import { styles } from './styles';
import { useImport } from './use-import';

/**
 * The locale is read at each press, so the page follows a language that was changed since this
 * module loaded. `void` drops what `openAddress` returns, and the button's handler gives nothing
 * back.
 */
const openFAQ = () => void openAddress(`${WebLinks.FAQSecurityHardwareURL}/${Localize.getCurrentLocale()}`);

/**
 * Stands between the choice of a mnemonic in `SecretTypeStep` and the step where the words are
 * entered. It keeps no state and records no consent.
 */
export function MnemonicAlertStep() {
  const { goNext } = useImport();
  // The label itself is the acknowledgement: pressing it has no other effect than to go on to
  // `EnterMnemonic`.
  const next = { label: Localize.t('global.nextIUnderstand'), onPress: () => goNext('EnterMnemonic') };
  return (
    <StepFrame name="mnemonic-alert" next={next}>
      <Image resizeMode="contain" source={StyleService.getImage('ImageWarningShield')} style={stepStyles.picture} />
      <Text accessibilityRole="header" style={[AppStyles.p, stepStyles.paragraph]}>
        {Localize.t('account.mnemonicLargeAmountAlert')}
      </Text>
      <View style={styles.visibility}>
        <Button
          icon="IconLink"
          iconSize={14}
          label={Localize.t('global.readMoreInTheFAQ')}
          light
          onPress={openFAQ}
          roundedSmall
        />
      </View>
    </StepFrame>
  );
}
