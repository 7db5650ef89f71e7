/**
 * The addresses and other values that a deployment supplies. The defaults fit `npm start` on a fresh machine;
 * the server that hands out the app may replace any of them in the page's `kelvo:settings` tag.
 */
import { isRecord } from './unknown';

const defaults = {
  /** Host name in shared links and QR codes. */
  webHost: 'kelvo.example',
  /** Host name that links made by earlier versions carry. */
  formerWebHost: 'vorn.example',
  /** Where the maker helps people. Scanned links to them open without a question. */
  helpHosts: ['help.kelvo.example', 'help.vorn.example'],
  /** Further hosts from which pictures of tokens, NFTs and Kiplets may come. Each learns who looks at them. */
  pictureHosts: [] as string[],
  /** Origin that serves the maker's web pages. */
  pagesUrl: 'http://127.0.0.1:8081',
  /** Base address of the backend's API. */
  apiUrl: 'http://127.0.0.1:8081/api',
  /** Fetches pages for the web view, with the headers that a browser can't send itself. */
  webViewRelayUrl: 'http://127.0.0.1:8081/sandbox/relay',
  /** Sends push messages to a page that is open: a stream of events at this address with "/" and the device's token. */
  pushUrl: 'http://127.0.0.1:8081/sandbox/push',
  /** Ledger nodes by network key; a network's first node is its default. */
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
  /** Offers simulated cards, as the sandbox does. Nobody should trust one with money. */
  simulatedCard: false,
};

export type Settings = typeof defaults;

type Tree = Record<string, unknown>;

/** Value by value: what is said of one network's nodes leaves those of the others alone. */
function supplement(values: Tree, supplied: Tree): Tree {
  const merged = { ...values };
  for (const [name, value] of Object.entries(supplied)) {
    const own = merged[name];
    merged[name] = isRecord(own) && isRecord(value) ? supplement(own, value) : value;
  }
  return merged;
}

/** Takes the content of the page's tag. */
export function readSettings(content?: string | null): Settings {
  if (!content) return defaults;
  try {
    const supplied: unknown = JSON.parse(content);
    // Whoever supplies values knows their types.
    if (isRecord(supplied)) return supplement(defaults, supplied) as Settings;
  } catch {}
  throw new Error("The settings that came with this page can't be read.");
}

const tag = typeof document === 'undefined' ? undefined : document.querySelector('meta[name="kelvo:settings"]');

export const settings: Readonly<Settings> = readSettings(tag?.getAttribute('content'));
