/**
 * Explains why an account that isn't on the ledger yet needs a first deposit.
 */
import { useContext } from 'react';
import { Image, Text } from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';
import { hasVault } from '#/base/enums';
import { Localize } from '#/base/localize';
import { NetworkService } from '#/ledger/network/network-service';
import { useNetwork } from '#/screens/components/use-network';
import { StepFrame } from './step-frame';
import { StepsContext } from './steps-context';
import { styles } from './styles';

const reasons = {
  import: 'account.accountImportActivationExplain',
  generate: 'account.accountGenerateActivationExplain',
} as const;

export function ExplainActivationStep() {
  const { wizard, account, unusedOn, goNext } = useContext(StepsContext);
  // A request above the wizard may change the network.
  useNetwork();
  const { BaseReserve: baseReserve } = NetworkService.getNetworkReserve();
  const values = { baseReserve, nativeAsset: NetworkService.getNativeAsset() };
  const next = {
    label: Localize.t('global.nextIUnderstand'),
    // Without a vault, as for a card, there is no passcode or password to choose.
    onPress: () => goNext(hasVault(account) ? 'SecurityStep' : 'LabelStep'),
  };
  const [first, ...others] = [
    unusedOn && Localize.t('account.accountUnusedExplain', { network: unusedOn }),
    Localize.t(reasons[unusedOn ? 'generate' : wizard], values),
    Localize.t('account.accountActivateReserveExplain', values),
    Localize.t('account.accountReserveNotShownExplain', values),
  ].filter(Boolean);
  return (
    <StepFrame back={unusedOn ? {} : false} name="explain-activation" next={next}>
      <Image resizeMode="contain" source={StyleService.getImage('ImageCoinWallet')} style={styles.picture} />
      <Text accessibilityRole="header" style={[AppStyles.pbold, styles.paragraph]}>
        {first}
      </Text>
      {others.map((text) => (
        <Text key={text} style={[AppStyles.p, styles.paragraph]}>
          {text}
        </Text>
      ))}
    </StepFrame>
  );
}
