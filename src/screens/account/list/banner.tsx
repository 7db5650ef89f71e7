/**
 * What the list of accounts has to say above its rows: one thing at a time.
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
  /** An account's vault could have a better cipher. */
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
