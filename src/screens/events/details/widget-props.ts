import type { EventView, LedgerEvent } from '#/screens/events/view-event';
import type { Account } from '#/storage/models/account';
import type { Present } from './use-present-item';

/** The props of all parts of the details. A part without content shows nothing. */
export interface WidgetProps {
  /** The newest version of an open object, or a finished transaction. */
  item: LedgerEvent;
  view: EventView;
  /** What people can act on. For the mint of a URI token, this is the token. */
  present: Present;
  /** The address of the account from whose point of view the event is described. */
  address: string;
  /** `undefined` if the account was removed. */
  account?: Account;
  /** The backend's judgement of the sender. */
  advisory?: string;
  /** `true` if the details cover something that people are busy with. They then have no buttons that lead elsewhere. */
  isModal: boolean;
  /** `true` while the account is selected for which the event was opened. */
  isCurrent: boolean;
  /** Closes the details, but nothing that was opened later. */
  leave: () => void;
}

export const isDanger = (advisory?: string): boolean => Boolean(advisory) && advisory !== 'UNKNOWN';
