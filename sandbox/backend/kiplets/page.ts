/**
 * Builds the page of a Kiplet, and answers its requests.
 */
import { readingsOf } from '#/base/written-number';
import type { State } from '../call';
import { Failure } from '../failure';
import type { Json } from '../json';
import { escapeText, type Page } from '../pages/frame';
import { postcardOf, tileOf } from '../pages/pictures';
import { nameOfToken } from '../token-names';
import { progressOf } from '../tools';
import { findKiplet, type Kiplet, nativeAsset } from './catalogue';
import formScript from './form.js?raw';
import style from './kiplet.css?raw';
import { isElsewhere, type Launch } from './launches';
import workbenchScript from './workbench.js?raw';

/** Returns `undefined` if no launch has this token. */
export function renderKiplet(token: string | null, state: State): Page | undefined {
  // The token from the page's address is the key to everything the page may do: it finds the
  // launch, and with it the Kiplet and the wallet's data.
  const launch = state.launches.get(token);
  if (!launch) return undefined;
  const kiplet = findKiplet(launch.kiplet);
  // A refusal needs two things: the wallet uses a node from the settings, and the Kiplet has an
  // `elsewhere` text for that case. Kiplets without one open as usual.
  const refusal = isElsewhere(launch, state) ? kiplet.elsewhere?.(launch) : undefined;
  // After a refusal only the title is kept. The fields then fall back to an empty list, and
  // `button` and `share` are undefined, so form.js builds an empty form without a button and the
  // page shows just the refusal.
  const { title, fields = () => [], button, share } = refusal ? { title: kiplet.title } : kiplet;
  // The page has no heading, because the wallet's header shows the title.
  const intro = `<p class="intro">${escapeText(refusal ?? kiplet.intro)}</p>`;
  if (kiplet.page === 'workbench') {
    // Rendering the workbench has a side effect: `examples` creates a new sign request each time.
    const data = { commands: examples(launch, state), launch: launch.body };
    return { title, body: `<main>${intro}${workbench}</main>`, style, script: workbenchScript, data };
  }
  const picture = kiplet.page === 'token' ? pictureOf(launch, state) : '';
  const body = `<main>${intro}${picture}<form></form><output></output></main>`;
  // form.js reads this as JSON, where an undefined `button` disappears and therefore adds no
  // button. `submitTo` contains the token, so form.js only appends `/share` or the identifier of a
  // sign request to it.
  const data = {
    fields: fields(launch, state),
    hasShare: share !== undefined,
    button,
    submitTo: `${state.url}/kiplets/${token}`,
  };
  return { title, body, style, script: formScript, data };
}

/** Returns what people have typed. Numbers are read as in the wallet, so "84,50" isn't 8450. */
function readValues({ fields = () => [] }: Kiplet, launch: Launch, state: State, { separator, ...values }: Json) {
  // `separator` was split off above, because it tells how to read the numbers and isn't a field of
  // the Kiplet.
  const texts = Object.fromEntries(Object.entries(values).map(([name, value]) => [name, String(value)]));
  // The kinds of the fields come from the Kiplet again, not from the page's request. Values
  // without a number field of the same name stay as typed.
  for (const { name, kind } of fields(launch, state)) {
    const text = texts[name];
    // An empty number field is passed on as an empty text, so `share` and `submit` have to cope
    // with it.
    if (kind !== 'number' || !text) continue;
    // The first reading is the one to use. A second one means that the text is ambiguous, and
    // people are asked instead of guessing an amount of money.
    const [reading, other] = readingsOf(text, separator === ',' ? ',' : '.');
    if (!reading) throw new Failure(400, `${text} can't be read as a number.`);
    if (other) throw new Failure(400, `${text} can be read in two ways. Please leave out what groups the digits.`);
    // A decimal point at the end is dropped, so "12." becomes "12".
    texts[name] = reading.replace(/\.$/, '');
  }
  return texts;
}

/** Computes the share while people type. */
export function shareOf(token: string, values: Json, state: State): object {
  // The same error covers an unknown token and a Kiplet without a share.
  const launch = state.launches.get(token);
  const kiplet = findKiplet(launch?.kiplet);
  if (!launch || !kiplet.share) throw new Failure(404, 'There is nothing to share.');
  const share = kiplet.share(readValues(kiplet, launch, state, values));
  // Rounds to six decimals, and `Number` then drops the zeros at the end: 28.1666666 becomes
  // 28.166667, and 12.5 stays 12.5 instead of 12.500000. This is for display only, since `submit`
  // gets the typed values and not this amount.
  return { label: 'Your share', amount: `${Number(share.toFixed(6))} ${nativeAsset(launch)}` };
}

/** Called when people submit the form. */
export function submitKiplet(token: string, values: Json, state: State): object {
  const launch = state.launches.get(token);
  // form.js shows this below the form, which stays open.
  if (!launch) return { error: { message: 'This page is too old. Please open it again.' } };
  const kiplet = findKiplet(launch.kiplet);
  const { title, submit } = kiplet;
  // `submit` decides how it goes on. A text is the final message, with which form.js replaces the
  // form. An object holds the members of a sign request.
  const result = submit?.(readValues(kiplet, launch, state, values), launch, state) ?? '';
  if (typeof result === 'string') return { message: result };
  const application = { name: title, icon_url: tileOf(title, state) };
  // People may open the request again later, when they use another network. There the same amount would be other money.
  const force_network = String(launch.body.nodetype);
  // `result` comes last, so a Kiplet can override the application or the network. form.js passes
  // the identifier to the wallet, which is told to open the request.
  return { uuid: state.requests.create({ application, force_network, ...result }).uuid };
}

/**
 * The answer to one round of `follow` in form.js, which looks at `isRefused` first, then at
 * `isOver`, and otherwise shows the message and asks again after its pause.
 */
interface Progress {
  message: string;
  isOver: boolean;
  /** Nothing was paid, so people may try again. */
  isRefused?: boolean;
}

/** Returns the message about a signed request. `isOver` is `true` if it's the last one. */
export function followRequest(token: string, uuid: string, state: State): Progress {
  const launch = state.launches.get(token);
  const request = state.requests.get(uuid);
  const { stage, result } = progressOf(request);
  // `isRefused` brings the form back with what people typed, whereas `isOver` alone would replace
  // it with the result.
  if (stage === 'refused') return { message: `The ledger refused it: ${result}`, isOver: true, isRefused: true };
  if (stage !== 'done' || !launch) return { message: 'Signed. Waiting for the ledger...', isOver: false };
  // The hash comes from the first report that has one. Without any, the lookup below finds no
  // transaction, and the general thanks is used.
  const hash = String(request.reports.find(({ tx_id }) => tx_id)?.tx_id);
  const transaction = state.ledger?.node.ledger(String(launch.body.nodetype)).transactions.get(hash);
  // A Kiplet can only word its own thanks from a transaction in the sandbox's ledger. Without that
  // ledger, or without the transaction in it, the general text has to do.
  const thanks = transaction && findKiplet(launch.kiplet).thanks?.(transaction);
  return { message: thanks ?? 'Done. Thank you!', isOver: true };
}

/**
 * The identifier comes from the wallet's launch data, so it's escaped before it becomes part of
 * the markup.
 */
function pictureOf({ body }: Launch, state: State): string {
  const id = String(body.token);
  const picture = postcardOf(id, nameOfToken(id, String(body.nodetype), state), state);
  return `<img src="${escapeText(picture)}" alt=""><p class="code">${escapeText(id)}</p>`;
}

/**
 * workbench.js finds these elements by tag and class, so both have to change together. It relies
 * on a single `textarea`, `ol` and `pre`.
 */
const workbench = `
<div class="commands"></div>
<label>Message<textarea rows="4" spellcheck="false"></textarea></label>
<button class="send">Send</button>
<h2>Messages</h2>
<ol class="code"></ol>
<h2>What the wallet said at the start</h2>
<pre></pre>`;

/** Returns an example of each command that works with this wallet. */
function examples({ body }: Launch, { requests, ledger }: State): Json[] {
  const account = String(body.account);
  // A real request, so that the example for `openSignRequest` has something to open.
  const { uuid } = requests.create({ request_json: {}, tx_type: 'SignIn' });
  const transactions = ledger?.node.ledger(String(body.nodetype)).transactions.values() ?? [];
  // Searches from the end for a transaction that involves the wallet's account, so that
  // `txDetails` shows a late one of its own.
  const own = [...transactions].findLast(({ accounts }) => accounts.has(account));
  return [
    { command: 'openSignRequest', uuid },
    { command: 'scanQr' },
    { command: 'selectDestination' },
    { command: 'txDetails', tx: own?.hash ?? '0'.repeat(64), account },
    { command: 'openBrowser', url: 'https://kelvo.example/' },
    { command: 'share', text: 'Shared from the workbench' },
    { command: 'getLogs' },
    { command: 'kycVeriff', sessionUrl: 'https://kelvo.example/' },
    { command: 'kipletNavigate', kiplet: 'demo.bill', title: 'Split the bill' },
    { command: 'close', refreshEvents: true },
  ];
}
