/**
 * Calls that list the Kiplets and open them.
 */
import { NetworkConfig } from '#/base/constants/network-config';
import type { Call, State } from '../call';
import type { Json } from '../json';
import { postcardOf, tileOf } from '../pages/pictures';
import { nameOfToken } from '../token-names';
import { findKiplet, type Kiplet, kiplets } from './catalogue';

/** The commands that an ordinary Kiplet may send. The workbench may send all of them. */
const usual = ['READY', 'OPENSIGNREQUEST', 'SELECTDESTINATION', 'CLOSE'];
const everything = [...usual, 'SCANQR', 'GETLOGS', 'KYCVERIFF', 'OPENBROWSER', 'TXDETAILS', 'SHARE', 'KIPLETNAVIGATE'];

const allNetworks = NetworkConfig.networks.map(({ key }) => key);

/**
 * Picks the fields that describe a Kiplet in a list. Its form and its functions are left out.
 */
const listed = (state: State, kiplet: Kiplet) => {
  const { identifier, title, description, category, development = false } = kiplet;
  return { identifier, title, icon: tileOf(title, state), description, category, development };
};

/** Returns the title and icon for the wallet's header. The page of an NFT has the name and picture of the token. */
function headerOf({ title, page }: Kiplet, { token, nodetype }: Json, state: State) {
  if (page !== 'token') return { kipletTitle: title, icon: tileOf(title, state) };
  const name = nameOfToken(String(token), String(nodetype), state);
  return { kipletTitle: name, icon: postcardOf(String(token), name, state) };
}

/**
 * Launches are remembered by identifier. The `?? []` makes `flatMap` drop those that aren't in
 * `kiplets`, such as `vorn.support`, which the wallet opens itself.
 */
const recent = (state: State) =>
  state.launches.recent().flatMap((identifier) => kiplets.find((kiplet) => kiplet.identifier === identifier) ?? []);

const lists: Record<string, (state: State) => object> = {
  // The order in `kiplets` decides what is featured. With four Kiplets, this gives the first two
  // and `popular` the last three, so the second is in both.
  featured: (state) => kiplets.slice(0, 2).map((kiplet) => listed(state, kiplet)),
  popular: (state) => kiplets.slice(1).map((kiplet) => listed(state, kiplet)),
  recent: (state) => recent(state).map((kiplet) => listed(state, kiplet)),
  all: (state) => kiplets.map((kiplet) => listed(state, kiplet)),
};

export const kipletCalls: Call[] = [
  {
    method: 'GET',
    path: '/kiplet/store/v1/{category}',
    answer({ state, path }) {
      const wanted = (path.category ?? '').split(',');
      // For `featured,message`, only `featured` is a key of `lists`. Names without a list are
      // skipped without an error, and `message` is added below, beside the categories.
      const categories = wanted.flatMap((name) => (lists[name] ? [[name, lists[name](state)]] : []));
      const message = {
        id: 1,
        title: 'Dinner with friends?',
        content: '',
        app: listed(state, findKiplet('demo.bill')),
      };
      return { ...(wanted.includes('message') && { message }), categories: Object.fromEntries(categories) };
    },
  },
  {
    method: 'GET',
    path: '/kiplet/shortlist',
    answer: (details) => ({ apps: lists.recent?.(details.state), featured: lists.all?.(details.state) }),
  },
  {
    method: 'GET',
    path: '/kiplet/info/{kipletId}',
    answer({ state, path }) {
      // `findKiplet` also knows the Kiplets that no list shows, and throws a 404 for an unknown
      // id. A Kiplet without `networks` runs on all, so all keys are sent.
      const { description, donation = false, networks = allNetworks } = findKiplet(path.kipletId);
      const addresses = { websiteUrl: `${state.url}/`, supportUrl: `${state.url}/redir/faq` };
      return { description, ...addresses, donation, donateAmountsInNativeAsset: [2, 5, 10], networks };
    },
  },
  {
    method: 'POST',
    path: '/kiplet/launch/{kipletId}',
    answer({ state, path, body }) {
      const kiplet = findKiplet(path.kipletId);
      const isWorkbench = kiplet.page === 'workbench';
      // The launch keeps the body of this call, and `ott` is the key to it. The page has this key
      // in its path, and when people submit the form, the Kiplet reads the account and the network
      // from the stored body.
      return {
        ott: state.launches.add({ kiplet: kiplet.identifier, body }),
        ...headerOf(kiplet, body, state),
        kipletSupportUrl: `${state.url}/redir/faq`,
        permissions: {
          commands: isWorkbench ? everything : usual,
          special: isWorkbench ? ['NETWORK_SWITCH_EVENT_NO_RELOAD'] : [],
        },
      };
    },
  },
];
