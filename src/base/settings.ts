/**
 * The addresses and other values that a deployment supplies. The defaults fit `npm start` on a fresh machine;
 * the server that hands out the app may replace any of them in the page's `kelvo:settings` tag.
 */
const defaults = {
  /** Host name in shared links and QR codes. */
  webHost: 'kelvo.example',
  /** Host name that links made by earlier versions carry. */
  formerWebHost: 'vorn.example',
  /** Origin that serves the maker's web pages. */
  pagesUrl: 'http://127.0.0.1:8081',
  /** Base address of the backend's API. */
  apiUrl: 'http://127.0.0.1:8081/api',
  /** Fetches pages for the web view, with the headers that a browser can't send itself. */
  webViewRelayUrl: 'http://127.0.0.1:8081/sandbox/relay',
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
  /** Offers a simulated card where no card reader exists. */
  simulatedCard: true,
};

export type Settings = typeof defaults;

function supplied(): Partial<Settings> {
  if (typeof document === 'undefined') return {};
  const content = document.querySelector('meta[name="kelvo:settings"]')?.getAttribute('content');
  return content ? JSON.parse(content) : {};
}

export const settings: Readonly<Settings> = { ...defaults, ...supplied() };
