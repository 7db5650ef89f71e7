import type { EventView, LedgerEvent } from '#/screens/events/view-event';
import type { Account } from '#/storage/models/account';

/** What every part of the details gets. One that has nothing to tell draws nothing. */
export interface WidgetProps {
  item: LedgerEvent;
  view: EventView;
  /** Of the account that looks. */
  address: string;
  /** Nothing once it was removed. */
  account?: Account;
  /** What the backend says of who has sent it. */
  advisory?: string;
  /** Shown over whatever somebody was busy with: it leads nowhere else. */
  isModal: boolean;
  /** The account and the network that it is about are still in use. */
  isCurrent: boolean;
  /** Takes the details away, and nothing that has been opened since. */
  leave: () => void;
}

export const isDanger = (advisory?: string): boolean => Boolean(advisory) && advisory !== 'UNKNOWN';
