/**
 * Shows the address of the new account. From now on people can send money to it.
 */
import { Text } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { AddressBox } from '#/screens/account/steps/address-box';
import { askToRefill } from '#/screens/account/steps/ask-to-refill';
import { StepFrame } from '#/screens/account/steps/step-frame';
import { styles } from './styles';
import { useGenerate } from './use-generate';

/**
 * Follows the confirmation of the secret numbers for a new account. A postponed backup ends before
 * this step, because that account is stored already. Going back passes through `askToRefill`,
 * which receives `goBack` as a function instead of it being called directly. The account isn't
 * stored yet: the named next step only opens the closing steps.
 */
export function ViewPublicKeyStep() {
  const { account, goNext, goBack } = useGenerate();
  return (
    <StepFrame
      back={{ onPress: () => askToRefill(goBack) }}
      explanation={Localize.t('account.hereIsYourPublicKey')}
      name="view-public"
      next={{ isDisabled: !account.address, onPress: () => goNext('ExplainActivation') }}
      question={Localize.t('global.great')}
    >
      <Text style={[AppStyles.subtext, AppStyles.bold, styles.caption]}>{Localize.t('account.publicAddress')}</Text>
      <AddressBox address={account.address} />
    </StepFrame>
  );
}
