/**
 * The switch for push notifications about an account's transactions.
 */
import { useEffect, useState } from 'react';
import { Toast } from '#/app/dialogs';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { BackendService } from '#/services/backend-service';
import { PushNotificationsService } from '#/services/push-notifications-service';
import type { Account } from '#/storage/models/account';
import { LoadingIndicator, SettingsRow, Switch } from '#/ui/kit';

const logger = LoggerService.createLogger('AccountPush');

interface PushRowProps {
  account: Account;
  /** The last known setting of the backend. */
  hasPush?: boolean;
}

export function PushRow({ account, hasPush = false }: PushRowProps) {
  // Begins with `true`, so that nobody can use the switch before the permission and the setting
  // are known.
  const [fetchingPushState, setFetchingPushState] = useState(true);
  const [pushAvailable, setPushAvailable] = useState(false);
  // Shows the last known setting until the backend's answer replaces it.
  const [pushEnabled, setPushEnabled] = useState(hasPush);

  // Both answers are needed: if either call fails, `pushAvailable` keeps its value, which is
  // `false` at first. The request leaves out the third argument, because it asks for the setting
  // and doesn't choose one.
  useEffect(() => {
    Promise.all([
      PushNotificationsService.checkPermission(),
      BackendService.privateAccountInfo(account.address, account.label),
    ])
      .then(([isPermitted, { push }]) => {
        setPushAvailable(isPermitted);
        setPushEnabled(Boolean(push));
      })
      // The switch stays disabled because its setting is unknown.
      .catch((failure) => logger.warn('The push preference is unknown', failure))
      .finally(() => setFetchingPushState(false));
  }, [account]);

  // Moves the switch at once and disables it while the request runs, so a second change can't
  // overtake the first. If turning it on fails, it goes back to off and a toast tells the user.
  const onTxPushChange = async (isOn: boolean) => {
    setPushEnabled(isOn);
    setFetchingPushState(true);
    try {
      await BackendService.privateAccountInfo(account.address, account.label, isOn);
    } catch (failure) {
      logger.warn('The push preference did not change', failure);
      setPushEnabled(!isOn);
      Toast(Localize.t('global.unexpectedErrorOccurred'));
    }
    // Runs after success and failure alike, because the `catch` above doesn't throw again.
    setFetchingPushState(false);
  };

  const label = Localize.t('global.accounttxpush');
  return (
    <SettingsRow label={label}>
      {fetchingPushState ? <LoadingIndicator /> : null}
      <Switch
        accessibilityLabel={label}
        checked={pushEnabled}
        isDisabled={fetchingPushState || !pushAvailable}
        onChange={onTxPushChange}
      />
    </SettingsRow>
  );
}
