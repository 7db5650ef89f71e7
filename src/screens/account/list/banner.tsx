/**
 * The part above the list of accounts. It shows one thing at a time: how to sort, an encryption update, or the button
 * that adds an account.
 */
import { Text, View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { Button } from '#/ui/kit';
import { styles } from './styles';

interface BannerProps {
  reorderEnabled: boolean;
  /** `true` when a newer cipher exists for the vault of an account. */
  isMigrationRequired: boolean;
}

export function Banner({ reorderEnabled, isMigrationRequired }: BannerProps) {
  if (reorderEnabled) {
    return (
      <Text adjustsFontSizeToFit numberOfLines={2} style={[AppStyles.pbold, styles.hint]}>
        {Localize.t('account.tapAndHoldToReorder')}
      </Text>
    );
  }
  if (!isMigrationRequired) {
    return (
      <Button
        icon="IconPlus"
        label={Localize.t('home.addAccount')}
        onPress={() => Navigator.push(AppScreens.Account.Add)}
        roundedSmall
        secondary
        style={styles.add}
        testID="add-account-button"
      />
    );
  }
  return (
    <View style={styles.migration}>
      <Text style={[AppStyles.pbold, AppStyles.textCenterAligned]}>
        {Localize.t('account.newEncryptionMethodAvailable')}
      </Text>
      <Text style={[AppStyles.p, styles.explanation]}>
        {Localize.t('account.checkWhichAccountsNeedBetterEncryption')}
      </Text>
      <Button
        icon="IconChevronRight"
        iconPosition="right"
        label={Localize.t('account.updateEncryption')}
        onPress={() => Navigator.push(AppScreens.Account.Migration.CipherMigration)}
        roundedSmall
        testID="update-encryption-button"
      />
    </View>
  );
}
