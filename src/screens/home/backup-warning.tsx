/**
 * Reminds of an account whose secret is nowhere but in this app.
 */
import { Localize } from '#/base/localize';
import { backUp, isBackupPending } from '#/screens/account/pending-backup';
import type { Account } from '#/storage/models/account';
import { InfoMessage } from '#/ui/kit';
import { styles } from './styles';

export function BackupWarning({ account }: { account: Account }) {
  if (!isBackupPending(account)) return null;
  return (
    <InfoMessage
      actionButtonLabel={Localize.t('account.degenBackUpNowBtn')}
      containerStyle={styles.backupWarning}
      label={Localize.t('account.degenBackUpHomeWrn')}
      onActionButtonPress={() => backUp(account)}
      type="error"
    />
  );
}
