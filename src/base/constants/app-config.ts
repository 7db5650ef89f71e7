import { settings } from '#/base/settings';

export const AppConfig = {
  appName: 'Kelvo',
  supportEmail: settings.supportEmail,
  storage: {
    path: settings.databaseName,
  },
  /** The Kiplets that the app's own screens open. Only they may set the right button in the browser's header. */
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
  /** The longest name for an account, in characters. */
  accountLabelLimit: 64,
  feeAccount: settings.feeAccount,
} as const;
