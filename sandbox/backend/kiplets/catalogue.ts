/**
 * All Kiplets of this backend. Most of them are a form. When people submit it, they get a sign request or a message.
 */
import { NetworkConfig } from '#/base/constants/network-config';
import { Meta } from '#/ledger/model/metadata';
import { accounts } from '../../fixtures/accounts';
import { assetOf, decimal, native, zero } from '../../ledger/amounts';
import type { ValidatedTransaction } from '../../ledger/ledger';
import { signFor } from '../../ledger/signer';
import { trade } from '../../ledger/trade';
import { View } from '../../ledger/view';
import type { State } from '../call';
import { Failure } from '../failure';
import type { RequestOptions } from '../sign-requests';
import type { Launch } from './launches';

type Values = Record<string, string>;

interface Field {
  name: string;
  label: string;
  value?: string;
  /**
   * People choose a "destination" in the wallet. This also fills in the "tag", without which an exchange doesn't know
   * whose money it is.
   */
  kind?: 'number' | 'destination' | 'tag';
  /** The options to choose from: the text for each value. */
  choices?: Record<string, string>;
}

export interface Kiplet {
  identifier: string;
  title: string;
  description: string;
  category: string;
  development?: boolean;
  /** The keys of the networks on which the Kiplet runs. Without them, it runs on all. */
  networks?: string[];
  donation?: boolean;
  /** The text above the form. */
  intro: string;
  /** For Kiplets that need the sandbox's own ledger. Wallets that use another one see this text instead of the form. */
  elsewhere?(launch: Launch): string;
  fields?(launch: Launch, state: State): Field[];
  /** Returns what people will pay. The form shows it in large letters while they type. */
  share?(values: Values): number;
  button?: string;
  /** Called when people press the button. Returns a request to sign, or a message to show. */
  submit?(values: Values, launch: Launch, state: State): RequestOptions | string;
  /** Returns the message after the ledger has accepted the transaction. */
  thanks?(transaction: ValidatedTransaction): string;
  /** Set for Kiplets with a special page. */
  page?: 'workbench' | 'token';
}

const { bank, mint, shop } = accounts;

const endless = decimal(Number.POSITIVE_INFINITY);

function readAmount(text = ''): number {
  if (!(Number(text) > 0)) throw new Failure(400, 'Please enter an amount.');
  return Number(text);
}

const drops = (units?: string) => String(Math.round(readAmount(units) * 1_000_000));

const payment = (Destination: string, Amount: unknown, instruction: string): RequestOptions => ({
  request_json: { TransactionType: 'Payment', Destination, Amount },
  custom_instruction: instruction,
});

const shareOfBill = ({ total, people }: Values) => Number(total) / Math.max(1, Number(people));

const dollars = (value: string) => ({ currency: 'USD', issuer: bank.address, value });

/**
 * Flags for an offer that takes what others offer now and then ends. It sells the whole amount even if it brings more
 * than asked.
 */
const immediateSale = 0x0002_0000 | 0x0008_0000;
/** The part by which the price may change before people sign. */
const slippage = 0.03;

/**
 * Returns the dollars that people get for this amount of drops at the moment. Returns 0 if the market can't take the
 * whole amount.
 */
function dollarsFor(budget: string, { body }: Launch, { ledger }: State) {
  const open = ledger?.node.ledger(String(body.nodetype));
  if (!open) return zero;
  const ground = { network: open.network, view: new View(open.entries), now: open.last.closeTime };
  const taker = String(body.account);
  const limit = { price: endless, isPassive: false };
  const order = { taker, receiver: taker, wanted: assetOf(dollars('0')), most: endless, given: native, limit };
  const deal = trade(ground, { ...order, budget: decimal(budget) });
  // Each offer may round down by a drop.
  return deal.given.lt(decimal(budget).times(0.999)) ? zero : deal.got.sd(6);
}

/** The native asset of the network that the wallet uses. */
export const nativeAsset = ({ body }: Launch) =>
  NetworkConfig.networks.find(({ key }) => key === body.nodetype)?.nativeAsset.asset ?? 'XRP';

const textIn = (launch: Launch, name: string) => String(Object(launch.body.kipletNavigateData)[name] ?? '');

/** All tokens of the sandbox, with their names. */
const tokens = Object.fromEntries(
  [bank, mint].flatMap(({ address, name, tokens }) =>
    Object.entries(tokens).map(([currency, title]) => [`${address}.${currency}`, `${title}, from ${name}`]),
  ),
);

/** What the bank says when the ledger refuses its payment for a reason that people can change. */
const refusals: Record<string, string> = {
  tecPATH_DRY: 'Your account can\'t hold it yet. Press "Add a token" on the home screen first.',
  tecPATH_PARTIAL: "That is more than your account's limit for this token.",
};

/** Reads a key of `tokens`. */
function readToken(key = '') {
  const [issuer = '', currency = ''] = key.split('.');
  return { issuer, currency };
}

export const kiplets: Kiplet[] = [
  {
    identifier: 'demo.bill',
    title: 'Split the bill',
    description: 'Share what a dinner cost with your friends',
    category: 'Everyday',
    donation: true,
    intro: 'Who paid? Send them your share.',
    fields: (launch) => [
      { name: 'total', label: `The bill, in ${nativeAsset(launch)}`, value: '84', kind: 'number' },
      { name: 'people', label: 'People at the table', value: '4', kind: 'number' },
      { name: 'friend', label: 'Who paid', kind: 'destination' },
      { name: 'tag', label: 'Destination tag', kind: 'tag' },
    ],
    share: shareOfBill,
    button: 'Pay my share',
    submit(values) {
      const { people, friend = '', tag } = values;
      if (!friend) throw new Failure(400, 'Please choose who paid.');
      const request = payment(friend, drops(String(shareOfBill(values))), `Your share: one of ${people}`);
      if (tag) request.request_json.DestinationTag = Number(tag);
      return request;
    },
  },
  {
    identifier: 'demo.bank',
    title: 'Demo Bank',
    description: 'Dollars, euros and gold for your wallet, and back',
    category: 'Money',
    intro: 'Everything here is free, and worth nothing.',
    elsewhere: () => 'The bank has no branch on this network: your wallet uses a public node of it.',
    fields: (launch) => [
      {
        name: 'action',
        label: 'What would you like to do?',
        value: String(launch.body.action ?? 'DEPOSIT'),
        choices: { DEPOSIT: 'Get some', WITHDRAW: 'Give some back' },
      },
      // The wallet names a token when people open the bank from there.
      { name: 'token', label: 'Token', value: `${launch.body.issuer}.${launch.body.asset}`, choices: tokens },
      { name: 'amount', label: 'Amount', value: '10', kind: 'number' },
    ],
    button: 'Continue',
    submit({ action, token, amount = '' }, launch, { ledger }) {
      readAmount(amount);
      const Amount = { ...readToken(token), value: amount };
      if (action === 'WITHDRAW') return payment(Amount.issuer, Amount, 'Back to the bank');
      const network = String(launch.body.nodetype);
      const open = ledger?.node.ledger(network);
      if (!open) throw new Failure(404, 'The bank has no ledger to pay on.');
      const transaction = { TransactionType: 'Payment', Destination: String(launch.body.account), Amount };
      const { seed } = Amount.issuer === mint.address ? mint : bank;
      const { result } = open.submit(signFor(open, seed, transaction));
      ledger?.node.closeLedger(network);
      if (result !== 'tesSUCCESS') throw new Failure(400, refusals[result] ?? `The ledger refused it: ${result}`);
      return 'It is on its way.';
    },
  },
  {
    identifier: 'demo.stamps',
    title: 'Stamps',
    description: 'Make a stamp of your own and keep it on the ledger',
    category: 'Collecting',
    networks: ['XAHAU', 'XAHAUTESTNET'],
    intro: 'Your stamp is yours until you give it away.',
    fields: () => [{ name: 'motif', label: 'What is on it?', value: 'A lighthouse in the fog' }],
    button: 'Make it',
    submit: ({ motif = '' }) => ({
      request_json: { TransactionType: 'URITokenMint', URI: Buffer.from(motif).toString('hex').toUpperCase() },
      custom_instruction: `A stamp: ${motif}`,
    }),
  },
  {
    identifier: 'demo.workbench',
    title: 'Workbench',
    description: 'Every command that a Kiplet can give to the wallet',
    category: 'For developers',
    development: true,
    intro: 'The wallet takes one command in a second and a half.',
    page: 'workbench',
  },
];

/** Kiplets that the wallet itself opens. The directory doesn't list them. */
export const ownKiplets: Kiplet[] = [
  {
    identifier: 'vorn.activateacc',
    title: 'Activate your account',
    description: 'Money for a new account',
    category: 'Kelvo',
    intro: 'An account needs some money of its own before it exists on the ledger. Here it costs nothing.',
    elsewhere: (launch) =>
      `Your wallet uses a public node: on its network, nothing can be given away from here. Send this account some ${nativeAsset(launch)} from another one. On a test network, the public faucet gives you some for free: a web page that asks for your address.`,
    button: 'Fund this account',
    submit(_, launch, { ledger }) {
      if (!ledger) throw new Failure(404, 'There is no ledger to fund it on.');
      ledger.node.fund(String(launch.body.account), 100, String(launch.body.nodetype));
      return `Your account is active, with 100 ${nativeAsset(launch)}.`;
    },
  },
  {
    identifier: 'kelvo.tokens',
    title: 'Tokens',
    description: 'Tokens for your account',
    category: 'Kelvo',
    intro: 'Which token would you like to hold?',
    elsewhere: () => 'Your wallet uses a public node, and the tokens that can be had here are not on its network.',
    fields: () => [{ name: 'token', label: 'Token', choices: tokens }],
    button: 'Add it',
    submit({ token }) {
      const LimitAmount = { ...readToken(token), value: '1000000000' };
      return { request_json: { TransactionType: 'TrustSet', LimitAmount, Flags: 131_072 } };
    },
  },
  {
    identifier: 'kelvo.swap',
    title: 'Swap',
    description: 'Exchange one token for another',
    category: 'Kelvo',
    intro: 'Dollars for what your account holds.',
    elsewhere: () => "Your wallet uses a public node, and the dollars that can be had here aren't on its network.",
    fields(launch, state) {
      const price = dollarsFor('1000000', launch, state).toFixed();
      return [
        { name: 'pays', label: `${nativeAsset(launch)} to pay, at ${price} dollars each`, value: '10', kind: 'number' },
      ];
    },
    button: 'Swap',
    submit({ pays }, launch, state) {
      const paid = drops(pays);
      const expected = dollarsFor(paid, launch, state);
      if (expected.isZero())
        throw new Failure(400, "You can't spend that much, or nobody sells dollars for it at the moment.");
      const least = expected.times(1 - slippage).sd(6);
      return {
        request_json: {
          TransactionType: 'OfferCreate',
          TakerGets: paid,
          TakerPays: dollars(least.toFixed()),
          Flags: immediateSale,
        },
        custom_instruction: `About ${expected.toFixed()} dollars, at least ${least.toFixed()}`,
      };
    },
    thanks({ meta, tx }) {
      const got = new Meta(meta).parseBalanceChangesOf(tx.Account).find(({ currency }) => currency === 'USD');
      return `You got ${got?.value} dollars.`;
    },
  },
  {
    identifier: 'vorn.kiplet-donation',
    title: 'Donation',
    description: 'Thank the makers of a Kiplet',
    category: 'Kelvo',
    intro: 'All of it goes to the maker.',
    fields: (launch) => [
      {
        name: 'amount',
        label: `Amount, in ${nativeAsset(launch)}`,
        value: textIn(launch, 'amount') || '5',
        kind: 'number',
      },
    ],
    button: 'Donate',
    submit({ amount }, launch) {
      const thanked = kiplets.find(({ identifier }) => identifier === textIn(launch, 'destination'));
      return payment(shop.address, drops(amount), `Thanks for “${thanked?.title ?? 'a Kiplet'}”`);
    },
  },
  {
    identifier: 'vorn.support',
    title: 'Support',
    description: 'Questions and answers',
    category: 'Kelvo',
    intro: 'Nobody reads what you write here: this backend runs on your own machine.',
    fields: () => [{ name: 'question', label: 'Your question' }],
    button: 'Send',
    submit: () => 'Thank you. If it was urgent, ask somebody you know.',
  },
  {
    identifier: 'vorn.nft-info',
    title: 'NFT',
    description: 'A token and its picture',
    category: 'Kelvo',
    intro: '',
    page: 'token',
  },
];

export function findKiplet(identifier = ''): Kiplet {
  const found = [...kiplets, ...ownKiplets].find((kiplet) => kiplet.identifier === identifier);
  if (!found) throw new Failure(404, `There is no Kiplet ${identifier}.`);
  return found;
}
