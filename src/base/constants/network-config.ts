import { NetworkType } from '#/base/enums';
import { settings } from '#/base/settings';
import xahIcon from './icons/xah.png?inline';
import xahIconSquare from './icons/xah-square.png?inline';
import xrpIcon from './icons/xrp.png?inline';
import xrpIconSquare from './icons/xrp-square.png?inline';

/** The icons are data addresses: they are stored with the network. */
const xrp = { asset: 'XRP', icon: xrpIcon, iconSquare: xrpIconSquare } as const;
const xah = { asset: 'XAH', icon: xahIcon, iconSquare: xahIconSquare } as const;

const [mainNode = ''] = settings.nodes.MAINNET;
const [xahauNode = ''] = settings.nodes.XAHAU;

export const NetworkConfig = {
  /** Reserves in units of the native asset, until a network's nodes have told theirs. */
  baseReserve: 10,
  ownerReserve: 2,
  /** In drops, while the connection has told no fee. */
  netFee: 12,
  /** The network that a new installation starts on. */
  defaultNetworkId: 0,
  /** In the order in which they are shown. */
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
  /** Nodes that the user adds are reached through this address. */
  customNodeProxy: settings.customNodeProxy,
  /** Nodes that are told who connects: the app's version and the device's id go into their address. */
  clusterEndpoints: [mainNode, xahauNode],
  /** Defaults of settings records from before there were several networks. */
  legacy: {
    defaultExplorer: 'xpring',
    defaultNode: mainNode,
  },
} as const;

export type NetworkKey = (typeof NetworkConfig.networks)[number]['key'];
