/**
 * Shows the address that belongs to the secret. People can go back if they have expected another one.
 */
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { hasVault } from '#/base/enums';
import { quote } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { ConvertCodecAlphabet } from '#/ledger/model/identifiers';
import { AddressBox } from '#/screens/account/steps/address-box';
import { StepFrame } from '#/screens/account/steps/step-frame';
import { RegularKeyOwner } from '#/screens/components/regular-key-owner';
import { AccountRepository } from '#/storage/repositories';
import { Card, Icon } from '#/ui/kit';
import { styles } from './styles';
import { useImport } from './use-import';

export function ConfirmPublicKeyStep() {
  const { account, alternativeSeedAlphabet, isLoading, goNext } = useImport();
  const { address = '' } = account;
  const next = () => goNext(hasVault(account) ? 'SecurityStep' : 'LabelStep');
  return (
    <StepFrame
      name="confirm-public-key"
      next={{ icon: undefined, isLoading, label: Localize.t('global.confirm'), onPress: next }}
      question={Localize.t('account.pleaseConfirmYourAccountAddress')}
    >
      {alternativeSeedAlphabet && <OtherChain address={address} {...alternativeSeedAlphabet} />}
      <AddressBox address={address} />
      <RegularKeys address={address} />
    </StepFrame>
  );
}

/**
 * The longest name of another ledger that is shown, in letters. The name comes from a link, and a longer one could be a
 * whole sentence.
 */
const LONGEST_CHAIN = 20;

function OtherChain({ address, name, alphabet }: { address: string; name: string; alphabet?: string }) {
  return (
    <View style={styles.otherChain}>
      <Text style={[AppStyles.p, AppStyles.textCenterAligned]}>
        {Localize.t('account.yourChainAddressWas', { chain: (name.length <= LONGEST_CHAIN && quote(name)) || '…' })}
      </Text>
      <Text selectable style={styles.otherAddress}>
        {alphabet ? ConvertCodecAlphabet(address, alphabet, false) : 'Unknown'}
      </Text>
      <Text style={[AppStyles.pbold, AppStyles.textCenterAligned]}>
        {Localize.t('account.yourXRPLedgerAccountIsGoingToBe')}
      </Text>
    </View>
  );
}

/** Shows the accounts in the app that have this one as their regular key, so that it can sign for them. */
function RegularKeys({ address }: { address: string }) {
  const accounts = AccountRepository.getRegularKeys(address);
  if (accounts.length === 0) return null;
  return (
    <View style={styles.regularKeys}>
      <View style={styles.regularKeyTitle}>
        <Icon name="IconKey" size={18} style={AppStyles.imgColorPrimary} />
        <Text style={AppStyles.pbold}>{Localize.t('global.regularKey')}</Text>
      </View>
      <Text style={AppStyles.subtext}>{Localize.t('account.toTheseExistingAccounts')}</Text>
      <Icon name="IconArrowDown" size={18} style={AppStyles.imgColorPrimary} />
      <Card style={styles.signedAccounts}>
        {accounts.map((account) => (
          <RegularKeyOwner account={account} key={account.address} />
        ))}
      </Card>
    </View>
  );
}
