/**
 * The places from which a sign request or a Kiplet can be opened. The backend knows them by these names.
 */
export const PayloadOrigin = {
  QR: 'QR',
  DEEP_LINK: 'DEEP_LINK',
  PUSH_NOTIFICATION: 'PUSH_NOTIFICATION',
  /** The open requests in the list of events. */
  EVENT_LIST: 'EVENT_LIST',
  KIPLET: 'KIPLET',
  UNKNOWN: 'UNKNOWN',
} as const;
export type PayloadOrigin = (typeof PayloadOrigin)[keyof typeof PayloadOrigin];

export const KipletOrigin = {
  KIPLET_STORE: 'KIPLET_STORE',
  KIPLET_STORE_MESSAGE: 'KIPLET_STORE_MESSAGE',
  KIPLET_SHORT_LIST: 'KIPLET_SHORT_LIST',
  QR: 'QR',
  DEEP_LINK: 'DEEP_LINK',
  PUSH_NOTIFICATION: 'PUSH_NOTIFICATION',
  EVENT_LIST: 'EVENT_LIST',
  TRANSACTION_MEMO: 'TRANSACTION_MEMO',
  IMPORT_ACCOUNT: 'IMPORT_ACCOUNT',
  /** The wallet itself. */
  VORN: 'VORN',
  UNKNOWN: 'UNKNOWN',
} as const;
export type KipletOrigin = (typeof KipletOrigin)[keyof typeof KipletOrigin];
