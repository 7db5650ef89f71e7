/**
 * Explains the secret numbers before they are shown.
 */
import { Image, Text } from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { StepFrame } from '#/screens/account/steps/step-frame';
import { styles } from '#/screens/account/steps/styles';
import { InfoMessage } from '#/ui/kit';
import { useGenerate } from './use-generate';

/**
 * Doesn't wait for the secret numbers, unlike the degen mode step. If they aren't ready yet, the
 * next step shows a loading indicator in their place.
 */
export function SeedExplanationStep() {
  const { goNext } = useGenerate();
  // The step name is essential: `goNext` without one would store the account before people have
  // seen their numbers.
  const next = { label: Localize.t('global.nextIUnderstand'), onPress: () => goNext('ViewPrivateKey') };
  return (
    <StepFrame back={false} name="explanation" next={next}>
      <Image resizeMode="contain" source={StyleService.getImage('ImageTriangle')} style={styles.picture} />
      <Text style={[AppStyles.p, styles.paragraph]}>{Localize.t('account.privateKeyRowsDesc')}</Text>
      <Text style={[AppStyles.p, styles.paragraph]}>{Localize.t('account.writeDownPrivateKey')}</Text>
      <InfoMessage
        label={Localize.t('account.neverSharePrivateKey')}
        labelStyle={[AppStyles.bold, AppStyles.colorRed]}
        type="error"
      />
    </StepFrame>
  );
}
