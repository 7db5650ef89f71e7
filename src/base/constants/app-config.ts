import { settings } from '#/base/settings';

export const AppConfig = {
  appName: 'Kelvo',
  supportEmail: settings.supportEmail,
  storage: {
    path: settings.databaseName,
  },
  /** The Kiplets that screens open directly. They alone may set the right button of the browser's header. */
  kipletIdentifiers: {
    support: 'vorn.support',
    nftInfo: 'vorn.nft-info',
    activateAccount: 'vorn.activateacc',
    kipletDonation: 'vorn.kiplet-donation',
    swap: 'kelvo.swap',
    tokens: 'kelvo.tokens',
  },
  defaultLanguage: 'en',
  defaultCurrency: 'USD',
  defaultTheme: 'light',
  /** Longest account label, in characters. */
  accountLabelLimit: 64,
  feeAccount: settings.feeAccount,
} as const;
