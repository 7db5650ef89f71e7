/**
 * The addresses and other values that a deployment supplies. The defaults fit `npm start` on a fresh machine. The
 * server of the app can replace any of them in the page's `kelvo:settings` tag.
 */
import { isRecord } from './unknown';

const defaults = {
  /** Host name in shared links and QR codes. */
  webHost: 'kelvo.example',
  /** The host name in links that earlier versions have made. */
  formerWebHost: 'vorn.example',
  /** The hosts of the maker's help pages. When people scan a link to them, the app offers to open it in the browser. */
  helpHosts: ['help.kelvo.example', 'help.vorn.example'],
  /**
   * Further hosts from which pictures of tokens, NFTs and Kiplets may come. Each learns who looks at them. Names are in
   * lower case, and include the hosts below them.
   */
  pictureHosts: [] as string[],
  /** Origin that serves the maker's web pages. */
  pagesUrl: 'http://127.0.0.1:8081',
  /** Base address of the backend's API. */
  apiUrl: 'http://127.0.0.1:8081/api',
  /** The address of the server that fetches pages for the web view, with headers that a browser can't send itself. */
  webViewRelayUrl: 'http://127.0.0.1:8081/sandbox/relay',
  /**
   * The address of the push messages for an open page. The page adds "/" and its device token, and gets a stream of
   * events.
   */
  pushUrl: 'http://127.0.0.1:8081/sandbox/push',
  /** Ledger nodes by network key. The first node of a network is its default. */
  nodes: {
    MAINNET: ['ws://127.0.0.1:8082/mainnet/1', 'ws://127.0.0.1:8082/mainnet/2', 'ws://127.0.0.1:8082/mainnet/3'],
    XAHAU: ['ws://127.0.0.1:8082/xahau/1'],
    XAHAUTESTNET: ['ws://127.0.0.1:8082/xahau-testnet/1'],
    TESTNET: ['ws://127.0.0.1:8082/testnet/1', 'ws://127.0.0.1:8082/testnet/2'],
    DEVNET: ['ws://127.0.0.1:8082/devnet/1'],
  },
  /** Nodes that the user adds are reached through this address. */
  customNodeProxy: 'ws://127.0.0.1:8082/proxy',
  supportEmail: 'support@kelvo.example',
  /** Ledger address that receives service fees. */
  feeAccount: 'rrrrrrrrrrrrrrrrrrrrBZbvji',
  appStoreUrl: 'https://kelvo.example/app',
  /** File name of the encrypted database. */
  databaseName: 'kelvo.db',
  /** `true` offers simulated cards, as the sandbox does. They aren't safe for real money. */
  simulatedCard: false,
};

export type Settings = typeof defaults;

type Tree = Record<string, unknown>;

/**
 * Replaces single values only: a deployment that sets the nodes of one network keeps the default nodes of the others.
 */
function supplement(values: Tree, supplied: Tree): Tree {
  const merged = { ...values };
  for (const [name, value] of Object.entries(supplied)) {
    const own = merged[name];
    merged[name] = isRecord(own) && isRecord(value) ? supplement(own, value) : value;
  }
  return merged;
}

/** `content` is the content of the page's `kelvo:settings` tag. Values that it doesn't have get their defaults. */
export function readSettings(content?: string | null): Settings {
  if (!content) return defaults;
  try {
    const supplied: unknown = JSON.parse(content);
    // The types of the values aren't checked, because the deployment that supplies them knows them.
    if (isRecord(supplied)) return supplement(defaults, supplied) as Settings;
  } catch {}
  throw new Error("The settings that came with this page can't be read.");
}

const tag = typeof document === 'undefined' ? undefined : document.querySelector('meta[name="kelvo:settings"]');

export const settings: Readonly<Settings> = readSettings(tag?.getAttribute('content'));
