/**
 * Shown instead of the assets when the account isn't on the ledger yet. Explains what is missing, and how to get it.
 */
import { ScrollView, Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { NetworkService } from '#/ledger/network/network-service';
import { cardOf } from '#/screens/account/card-of';
import { RegularKeyOwner } from '#/screens/components/regular-key-owner';
import { useAccountUpdates } from '#/screens/components/use-accounts';
import { openActivationKiplet } from '#/screens/home/own-kiplets';
import type { Account } from '#/storage/models/account';
import { AccountRepository, CoreRepository } from '#/storage/repositories';
import { Button, Card, Icon } from '#/ui/kit';
import { styles } from './styles';

const logger = LoggerService.createLogger('InactiveAccount');

/**
 * The owners and the reserve are read again in each render and not kept in state, so a redraw is
 * enough to bring the page up to date. The button hands the account to openActivateAccountKiplet,
 * which prepares the parameters.
 */
export function InactiveAccount({ account }: { account: Account }) {
  // The data of the other accounts may still be loading.
  useAccountUpdates();
  // An empty list removes both the card of owners and the warning about regular keys further down,
  // so that just the explanation and the button remain.
  const owners = AccountRepository.getRegularKeys(account.address);
  const explanation = Localize.t('account.accountGenerateActivationExplain', {
    baseReserve: NetworkService.getNetworkReserve().BaseReserve,
    nativeAsset: NetworkService.getNativeAsset(),
  });
  return (
    <ScrollView contentContainerStyle={styles.content} showsVerticalScrollIndicator={false}>
      {owners.length > 0 ? (
        <Card style={styles.card}>
          <View style={styles.heading}>
            <Icon name="IconKey" size={18} style={AppStyles.imgColorGrey} />
            <Text style={[AppStyles.subtext, AppStyles.bold]}>{Localize.t('account.regularKeyFor')}</Text>
          </View>
          {owners.map((owner) => (
            <RegularKeyOwner
              account={owner}
              key={owner.address}
              // People can't select accounts that they have hidden.
              onPress={owner.hidden ? undefined : () => CoreRepository.setDefaultAccount(owner)}
            />
          ))}
        </Card>
      ) : null}
      <Card style={styles.card}>
        <Text accessibilityRole="header" style={AppStyles.h5}>
          {Localize.t('account.yourAccountIsNotActivated')}
        </Text>
        <Text style={[AppStyles.p, styles.text]}>{explanation}</Text>
        {owners.length > 0 ? (
          <Text style={[AppStyles.p, styles.text]}>{Localize.t('account.activateRegularKeyAccountWarning')}</Text>
        ) : null}
        <Button
          icon="IconWallet"
          label={Localize.t('home.activateYourAccount')}
          onPress={() => openActivateAccountKiplet(account)}
          testID="activate-account-button"
        />
      </Card>
    </ScrollView>
  );
}

/**
 * The button doesn't wait for the returned promise, so a failure has to be caught in here.
 * Otherwise it would become an unhandled rejection. It is logged, and the page stays as it is,
 * with the button ready for another press.
 */
async function openActivateAccountKiplet(account: Account): Promise<void> {
  try {
    const card = cardOf(account);
    // The card helpers are imported on demand: without a card, the expression stops at `card` and
    // the module isn't loaded from here.
    const cid = card && (await import('#/services/cards/tangem-helpers')).TangemHelpers.GetCardId(card);
    // Spreading a missing or empty `cid` adds nothing, so the key is left out instead of being
    // passed as undefined. With three accounts and no card, the parameters are { numAccounts: 3 }.
    // The await keeps a failed opening inside the try block.
    await openActivationKiplet(account, { numAccounts: AccountRepository.count(), ...(cid && { cid }) });
  } catch (failure) {
    logger.error('openActivateAccountKiplet', failure);
  }
}
