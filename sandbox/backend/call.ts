/**
 * What a call of the API is, and what the calls have in common.
 */
import type { IncomingHttpHeaders } from 'node:http';
import type { Settings } from '#/base/settings';
import type { LedgerServer } from '../ledger';
import type { Device, Devices } from './devices';
import type { Json } from './json';
import type { Launches } from './kiplets/launches';
import type { SignRequests } from './sign-requests';

export interface State {
  /** Where this backend is reached. */
  url: string;
  /** The app's pages, the only ones beside its own that it answers. */
  appOrigin: string;
  devices: Devices;
  requests: SignRequests;
  launches: Launches;
  /** The one beside it, if there is one: it knows offers and funds accounts. */
  ledger?: LedgerServer;
  /** Of each network, by its key. */
  nodes: Settings['nodes'];
  /** Version of the terms of use. Wallets that agreed to a lower one are asked again. */
  termsVersion: number;
  /** Networks on which tokens can be swapped in a Kiplet, by key. */
  swapNetworks: string;
  /** What the maker takes for a transaction, in drops. */
  serviceFee: string;
}

export interface Details {
  state: State;
  headers: IncomingHttpHeaders;
  /** Values of the path's `{name}` places. */
  path: Record<string, string>;
  query: URLSearchParams;
  body: Json;
}

export type Call = { path: string; method: string } & (
  | { open: true; answer(details: Details): object }
  | { open?: false; answer(details: Details & { device: Device }): object }
);

/** For calls that only tell the backend something: what they told stands in its log. */
export const nothingToSay = () => ({});
