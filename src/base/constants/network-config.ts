import { NetworkType } from '#/base/enums';
import { settings } from '#/base/settings';
import xahIcon from './icons/xah.png?inline';
import xahIconSquare from './icons/xah-square.png?inline';
import xrpIcon from './icons/xrp.png?inline';
import xrpIconSquare from './icons/xrp-square.png?inline';

/** The icons are data URLs, because they are stored with the network. */
const xrp = { asset: 'XRP', icon: xrpIcon, iconSquare: xrpIconSquare } as const;
const xah = { asset: 'XAH', icon: xahIcon, iconSquare: xahIconSquare } as const;

const [mainNode = ''] = settings.nodes.MAINNET;
const [xahauNode = ''] = settings.nodes.XAHAU;

export const NetworkConfig = {
  /** Reserves in units of the native asset. They are used until a node has sent the real ones. */
  baseReserve: 10,
  ownerReserve: 2,
  /** In drops. It is used until a node has sent the real fee. */
  netFee: 12,
  /** The network on which a new installation starts. */
  defaultNetworkId: 0,
  /** In the order of the list that people see. */
  networks: [
    {
      name: 'XRP Ledger',
      key: 'MAINNET',
      networkId: 0,
      color: '#6F21F5',
      type: NetworkType.Main,
      nodes: settings.nodes.MAINNET,
      nativeAsset: xrp,
    },
    {
      name: 'Xahau',
      key: 'XAHAU',
      networkId: 21337,
      color: '#0C0240',
      type: NetworkType.Main,
      nodes: settings.nodes.XAHAU,
      nativeAsset: xah,
    },
    {
      name: 'Xahau Testnet',
      key: 'XAHAUTESTNET',
      networkId: 21338,
      color: '#FFFD74',
      type: NetworkType.Test,
      nodes: settings.nodes.XAHAUTESTNET,
      nativeAsset: xah,
    },
    {
      name: 'XRPL Testnet',
      key: 'TESTNET',
      networkId: 1,
      color: '#FF6719',
      type: NetworkType.Test,
      nodes: settings.nodes.TESTNET,
      nativeAsset: xrp,
    },
    {
      name: 'XRPL Devnet',
      key: 'DEVNET',
      networkId: 2,
      color: '#B480FF',
      type: NetworkType.Dev,
      nodes: settings.nodes.DEVNET,
      nativeAsset: xrp,
    },
  ],
  /** The app connects through this address to nodes that people have added. */
  customNodeProxy: settings.customNodeProxy,
  /** Nodes whose address also contains the app's version and the id of the device. */
  clusterEndpoints: [mainNode, xahauNode],
  /** Default values for old settings records, from the time when there was a single network. */
  legacy: {
    defaultExplorer: 'xpring',
    defaultNode: mainNode,
  },
} as const;

export type NetworkKey = (typeof NetworkConfig.networks)[number]['key'];
