/**
 * Tells a feed which account and network are in use, and when something may have changed.
 */

import { onReturn } from '#/app/state/on-return';
import { listen } from '#/base/listen';
import { NetworkService } from '#/ledger/network/network-service';
import { followSettings } from '#/screens/components/use-setting';
import { AccountService } from '#/services/account-service';
import { BackendPresence } from '#/services/backend-presence';
import { PushNotificationsService } from '#/services/push-notifications-service';
import type { Account } from '#/storage/models/account';
import { AccountRepository, ContactRepository, CoreRepository } from '#/storage/repositories';
import type { EventFeed } from './feed';

/** Milliseconds. A node needs a moment until it knows a new transaction, and more may arrive meanwhile. */
const PAUSE_MS = 500;

/** After these events, addresses may have other names. */
const accountEvents = ['accountCreate', 'accountRemove'] as const;
const contactEvents = ['contactCreate', 'contactUpdate', 'contactRemove'] as const;

const addressInUse = (): string | undefined => {
  const account = CoreRepository.getDefaultAccount();
  return account?.isValid() ? account.address : undefined;
};

/** Returns a function that stops it. */
export function followWallet(feed: EventFeed): () => void {
  let pause: ReturnType<typeof setTimeout> | undefined;
  const follow = () => feed.follow(addressInUse(), NetworkService.getNetwork().key);

  const onTransaction = (_: unknown, addresses: string[]) => {
    const address = addressInUse();
    if (!address || !addresses.includes(address)) return;
    clearTimeout(pause);
    pause = setTimeout(() => feed.refresh(), PAUSE_MS);
  };

  const onName = () => feed.forgetNames();
  // This event also comes when the ledger reports a new balance. Names don't change then.
  const onAccountUpdate = (_: Account, changes: object) => void ('label' in changes && onName());

  const stops = [
    followSettings(['account', 'network'], follow),
    followSettings(['hideAdvisoryTransactions', 'hideServiceFeeTransactions'], () => feed.restart()),
    listen(AccountRepository, 'accountUpdate', onAccountUpdate),
    ...accountEvents.map((event) => listen(AccountRepository, event, onName)),
    ...contactEvents.map((event) => listen(ContactRepository, event, onName)),
    listen(AccountService, 'transaction', onTransaction),
    listen(AccountService, 'gap', () => feed.catchUp()),
    // Loads what couldn't be loaded without a connection.
    listen(NetworkService, 'connect', () => void (feed.isDue && feed.catchUp())),
    listen(BackendPresence, 'back', () => feed.catchUp()),
    listen(PushNotificationsService, 'signRequestUpdate', () => feed.refreshRequests()),
    onReturn(() => void feed.refresh()),
  ];
  follow();
  return () => {
    clearTimeout(pause);
    for (const stop of stops) stop();
  };
}
