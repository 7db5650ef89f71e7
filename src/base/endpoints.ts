/**
 * The addresses of all servers that belong to the app's maker.
 */
import { settings } from './settings';

/** The host name in shared links, which begin with "https://" + host + "/detect/". */
export const HOSTNAME = settings.webHost;

/** The address of the backend. The paths in `Endpoints` are below it. */
export const ApiUrl = settings.apiUrl;

const origins = [settings.pagesUrl, settings.apiUrl].map((url) => new URL(url).origin);

/**
 * `true` if a picture comes from the maker's servers or from a host that the settings name. Other servers would learn
 * who looks at it. An address without a host is refused as well, because it would name one of the app's own pictures.
 */
export function isAllowedPicture(address: string): boolean {
  if (!URL.canParse(address)) return false;
  const { origin, protocol, hostname } = new URL(address);
  const isAllowedHost = isOwnHost(hostname) || settings.pictureHosts.some((host) => isWithin(host, hostname));
  return origins.includes(origin) || (protocol === 'https:' && isAllowedHost);
}

/**
 * `true` if the ledger node at this address belongs to the app's maker. A deployment may name public nodes instead,
 * which needn't know whose device sends the requests.
 */
export function isOwnNode(address: string): boolean {
  if (!URL.canParse(address)) return false;
  const { host, protocol, hostname } = new URL(address);
  return host === new URL(settings.customNodeProxy).host || (protocol === 'wss:' && isOwnHost(hostname));
}

/** `true` if `name` is the host itself or one of its subdomains. */
const isWithin = (host: string, name: string) => name === host || name.endsWith(`.${host}`);
const isOwnHost = (name: string) => isWithin(settings.webHost, name);

/** `{name}` in a path is replaced by the parameter with that name. */
export const Endpoints = {
  Ping: '/v1/app/ping',
  AddUser: '/v1/app/add-user',
  ActivateDevice: '/v1/app/activate-device',
  UpdateDevice: '/v1/app/update-device',
  RefreshToken: '/v1/app/refresh-token',
  Payload: '/v1/app/payload/{uuid}',
  PendingPayloads: '/v1/app/pending-payloads',
  CuratedIOUs: '/v1/app/curated-ious',
  AddressInfo: '/v1/app/account-info',
  Lookup: '/v1/app/handle-lookup',
  AccountAdvisory: '/v1/app/account-advisory',
  LiquidityBoundaries: '/v1/app/liquidity-boundaries/{issuer}/{currency}',
  Translation: '/v1/app/translation/{uuid}',
  KipletsStore: '/v1/app/kiplet/store/v1/{category}',
  KipletsShortList: '/v1/app/kiplet/shortlist',
  KipletLaunch: '/v1/app/kiplet/launch/{kipletId}',
  KipletInfo: '/v1/app/kiplet/info/{kipletId}',
  Currencies: '/v1/app/currencies/{locale}',
  Rates: '/v1/app/rates/{currency}',
  AuditTrail: '/v1/app/audit-trail/{destination}',
  AddAccount: '/v1/app/add-account',
  AddTransaction: '/v1/app/add-tx',
  AddSignedTxBlob: '/v1/app/signed-tx-blob',
  ThirdPartyApps: '/v1/app/third-party-permissions',
  ThirdPartyApp: '/v1/app/third-party-permissions/{appId}',
  NftDetails: '/v1/app/nft-details',
  NftOffered: '/v1/app/nft-offered/{account}',
  NetworkRails: '/v1/app/rails',
  ServiceFee: '/v1/app/get-service-fee',
  PrivateAccountInfo: '/v1/app/private-account-info',
  MultiAccountNativeInfo: '/v1/app/multi-account-info',
} as const;

/** Pages that the app opens. Most callers add "/" and the present language. */
export const WebLinks = {
  TermOfUseURL: `${settings.pagesUrl}/app/webviews/tos-privacy`,
  CreditsURL: `${settings.pagesUrl}/app/webviews/credits`,
  ChangeLogURL: `${settings.pagesUrl}/app/webviews/update`,
  HooksExplainerURL: `${settings.pagesUrl}/app/webviews/hooks`,
  ExplorerProxy: `${settings.pagesUrl}/explorer`,
  AvatarURL: `${settings.pagesUrl}/avatar`,
  FAQSecurityHardwareURL: `${settings.pagesUrl}/redir/faq/security-hardware`,
  FAQAccountSigningPasswordURL: `${settings.pagesUrl}/redir/faq/account-signing-password`,
  AppleStoreLink: settings.appStoreUrl,
} as const;
