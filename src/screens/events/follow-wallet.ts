/**
 * Keeps a feed on the account and the network in use, and tells it when something may have happened.
 */

import { AppService, AppStateStatus } from '#/app/state/app-service';
import { NetworkService } from '#/ledger/network/network-service';
import { followSettings } from '#/screens/components/use-setting';
import { AccountService } from '#/services/account-service';
import { PushNotificationsService } from '#/services/push-notifications-service';
import type { Account } from '#/storage/models/account';
import { AccountRepository, ContactRepository, CoreRepository } from '#/storage/repositories';
import type { EventFeed } from './feed';

/** Milliseconds in which a node gets to know its newest transaction, and others may join it. */
const PAUSE_MS = 500;

/** After which people may have other names. */
const accountEvents = ['accountCreate', 'accountRemove'] as const;
const contactEvents = ['contactCreate', 'contactUpdate', 'contactRemove'] as const;

const addressInUse = (): string | undefined => {
  const account = CoreRepository.getDefaultAccount();
  return account?.isValid() ? account.address : undefined;
};

/** Gives back its end. */
export function followWallet(feed: EventFeed): () => void {
  let pause: ReturnType<typeof setTimeout> | undefined;
  const follow = () => feed.follow(addressInUse(), NetworkService.getNetwork().key);

  const unfollowSettings = followSettings((_, changes) => {
    if ('account' in changes || 'network' in changes) follow();
    else if ('hideAdvisoryTransactions' in changes || 'hideServiceFeeTransactions' in changes) feed.restart();
  });
  const onTransaction = (_: unknown, addresses: string[]) => {
    const address = addressInUse();
    if (!address || !addresses.includes(address)) return;
    clearTimeout(pause);
    pause = setTimeout(() => feed.refresh(), PAUSE_MS);
  };
  const onGap = () => feed.catchUp();
  // What nobody answered while there was no node.
  const onConnect = () => feed.refreshIfDue();
  const onRequest = () => feed.refreshRequests();
  const onAppState = (state: AppStateStatus, previous: AppStateStatus) => {
    if (state === AppStateStatus.Active && previous !== AppStateStatus.Active) void feed.refresh();
  };

  const onName = () => feed.forgetNames();
  // What the ledger tells of an account comes this way, too.
  const onAccountUpdate = (_: Account, changes: object) => void ('label' in changes && onName());

  AccountRepository.on('accountUpdate', onAccountUpdate);
  for (const event of accountEvents) AccountRepository.on(event, onName);
  for (const event of contactEvents) ContactRepository.on(event, onName);
  AccountService.on('transaction', onTransaction);
  AccountService.on('gap', onGap);
  NetworkService.on('connect', onConnect);
  PushNotificationsService.on('signRequestUpdate', onRequest);
  AppService.on('appStateChange', onAppState);
  follow();
  return () => {
    clearTimeout(pause);
    unfollowSettings();
    AccountRepository.off('accountUpdate', onAccountUpdate);
    for (const event of accountEvents) AccountRepository.off(event, onName);
    for (const event of contactEvents) ContactRepository.off(event, onName);
    AccountService.off('transaction', onTransaction);
    AccountService.off('gap', onGap);
    NetworkService.off('connect', onConnect);
    PushNotificationsService.off('signRequestUpdate', onRequest);
    AppService.off('appStateChange', onAppState);
  };
}
