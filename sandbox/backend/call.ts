/**
 * Types that all calls of the API share.
 */
import type { IncomingHttpHeaders } from 'node:http';
import type { Settings } from '#/base/settings';
import type { LedgerServer } from '../ledger';
import type { Device, Devices } from './devices';
import type { Json } from './json';
import type { Launches } from './kiplets/launches';
import type { SignRequests } from './sign-requests';

export interface State {
  /** The address of this backend. */
  url: string;
  /** The origin of the app. No other website gets an answer. */
  appOrigin: string;
  devices: Devices;
  requests: SignRequests;
  launches: Launches;
  /** The sandbox's ledger, if there is one. It knows the offers and gives money to accounts. */
  ledger?: LedgerServer;
  /** The addresses of the nodes, by network key. */
  nodes: Settings['nodes'];
  /** The version of the terms of use. Wallets that have accepted an older one ask their users again. */
  termsVersion: number;
  /** The keys of the networks on which people can swap tokens in a Kiplet. */
  swapNetworks: string;
  /** The fee of the app's maker for a transaction, in drops. */
  serviceFee: string;
}

export interface Details {
  state: State;
  headers: IncomingHttpHeaders;
  /** The values for the `{name}` places in the path. */
  path: Record<string, string>;
  query: URLSearchParams;
  body: Json;
}

export type Call = { path: string; method: string } & (
  | { open: true; answer(details: Details): object }
  | { open?: false; answer(details: Details & { device: Device }): object }
);

/** The answer to calls that only report something. Tests find the reports in `log`. */
export const nothingToSay = () => ({});
