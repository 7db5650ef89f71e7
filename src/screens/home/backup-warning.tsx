/**
 * Warns people while this app has the only copy of an account's secret.
 */
import { View } from 'react-native';
import { Localize } from '#/base/localize';
import { backUp, isBackupPending } from '#/screens/account/pending-backup';
import type { Account } from '#/storage/models/account';
import { InfoMessage } from '#/ui/kit';
import { styles } from './styles';

export function BackupWarning({ account }: { account: Account }) {
  // Checked on each render, and nothing here subscribes to changes. After a backup, the warning
  // therefore goes away with the next render that the parent causes. Until then it stays, as it
  // offers no way to dismiss it.
  if (!isBackupPending(account)) return null;
  return (
    <View style={styles.backupWarning}>
      <InfoMessage
        actionButtonLabel={Localize.t('account.degenBackUpNowBtn')}
        label={Localize.t('account.degenBackUpHomeWrn')}
        onActionButtonPress={() => backUp(account)}
        type="error"
      />
    </View>
  );
}
