/**
 * The demo shop in the browser. It gets sign requests from the backend, shows them, and tells people what the wallet
 * has done.
 */
const { offers, appUrl, openAppUrl, faucetUrl } = JSON.parse(document.querySelector('#data').textContent);
const find = (selector) => document.querySelector(selector);

/** Milliseconds between two requests for the state of a sign request. */
const pause = 700;

/** The sign request that is shown. */
let current;
/** The last question for a code. The answer to an earlier question is ignored. */
let latest;

const network = () => find('[name=network]:checked').value;
const asset = () => (network() === 'XAHAU' ? 'XAH' : 'XRP');

function create(tag, properties, ...children) {
  const element = Object.assign(document.createElement(tag), properties);
  element.append(...children);
  return element;
}

async function ask(path, body) {
  const response = await fetch(path, body && { method: 'POST', body: JSON.stringify(body) });
  const answer = await response.json();
  if (!response.ok) throw new Error(answer.error.message);
  return answer;
}

const money = (price) => create('span', { className: 'money' }, `${price} `, create('small', { textContent: asset() }));

function showOffers() {
  const rows = offers.map((offer) => {
    const icon = create('i', { innerHTML: offer.picture });
    icon.style.background = offer.color;
    const words = create('span', { className: 'words' }, create('b', { textContent: offer.title }), offer.description);
    const button = create('button', { ariaPressed: 'false', onclick: () => choose(offer, button) }, icon, words);
    if (offer.price) button.append(money(offer.price));
    return create('li', {}, button);
  });
  find('ul').replaceChildren(...rows);
  find('.faucet button').textContent = `Get 100 ${asset()}`;
}

async function choose(offer, button) {
  for (const other of document.querySelectorAll('li button')) other.ariaPressed = String(other === button);
  find('.own').hidden = !offer.isOwn;
  if (offer.isOwn) return chooseOwn(offer);
  if (await request(offer, offer.request)) bringIntoSight('.till');
}

/** Shows the code for the transaction in the text field. A changed text needs a new code. */
function chooseOwn(offer) {
  const field = find('.own textarea');
  const order = () => {
    const transaction = readTransaction(field.value);
    return transaction && request(offer, { request_json: transaction });
  };
  field.value ||= JSON.stringify(offer.request.request_json, null, 2);
  field.oninput = () => {
    emptyTill('Its code appears here as soon as you ask.');
    // The browser doesn't submit a field with an error, so the error must go when the text changes.
    field.setCustomValidity('');
  };
  find('.own').onsubmit = (event) => {
    event.preventDefault();
    const ordered = order();
    if (ordered) return ordered.then((isShown) => isShown && bringIntoSight('.till'));
    field.setCustomValidity('This is no transaction in JSON.');
    field.reportValidity();
  };
  field.oninput();
  order();
}

/** Scrolls to an answer that may be outside the window. */
const bringIntoSight = (selector) => find(selector).scrollIntoView({ behavior: 'smooth', block: 'nearest' });

function emptyTill(text) {
  current = undefined;
  latest = undefined;
  find('.empty p').textContent = text;
  find('.empty').hidden = false;
  find('.request').hidden = true;
}

function readTransaction(text) {
  try {
    const value = JSON.parse(text);
    return typeof value?.TransactionType === 'string' ? value : undefined;
  } catch {
    return undefined;
  }
}

/** Returns whether the code is shown: people may have chosen something else meanwhile. */
async function request(offer, options) {
  const asked = ask('/sandbox/requests', { ...options, force_network: network() });
  latest = asked;
  const { uuid, link, code } = await asked;
  if (latest !== asked) return false;
  current = { uuid, link, offer };
  showStage(stages.waiting());
  find('.empty').hidden = true;
  find('.request').hidden = false;
  find('.request h2').textContent = offer.title;
  find('.amount').replaceChildren(...(offer.price ? [money(offer.price)] : []));
  find('.qr').innerHTML = code;
  find('.link').textContent = link;
  find('.hint').textContent = 'Scan the code, or paste the link where Kelvo asks for one.';
  follow(current);
  return true;
}

/** The text for each stage, and the colour of the light beside it. */
const stages = {
  waiting: () => ['Waiting for your wallet', 'waiting'],
  opened: () => ['Your wallet shows it. Slide to accept!', 'waiting'],
  signed: () => ['Signed. Waiting for the ledger', 'waiting'],
  done: ({ offer }) => [offer.thanks, 'done'],
  refused: (_, result) => [`The ledger refused it: ${result}`, 'failed'],
  declined: () => ['You declined. Nothing has happened.', 'failed'],
};

function showStage([text, state]) {
  find('.status span').textContent = text;
  find('.status').dataset.state = state;
}

async function follow(shown) {
  while (shown === current) {
    const { stage, result } = await ask(`/sandbox/requests/${shown.uuid}`).catch(() => ({}));
    if (shown !== current) return;
    const news = stage ? stages[stage](shown, result) : ['The shop is closed. Start it again.', 'failed'];
    showStage(news);
    if (stage && news[1] !== 'waiting') return bringIntoSight('.till');
    await new Promise((resolve) => setTimeout(resolve, pause));
  }
}

async function push(opened) {
  const { isDelivered } = await ask('/sandbox/push', { uuid: current.uuid, opened });
  // Many people don't allow notifications of a new app.
  find('.hint').textContent = isDelivered
    ? 'Sent. Look at your wallet.'
    : "Kelvo is closed, or isn't allowed to show notifications. Copy the link, and open it beside the phone.";
}

find('.show').onclick = () => push(true);
find('.push').onclick = () => push(false);
find('.copy').onclick = async () => {
  const isCopied = await navigator.clipboard.writeText(current.link).then(
    () => true,
    () => false,
  );
  find('.hint').textContent = isCopied
    ? 'Copied. Paste it beside the phone, or into its scanner.'
    : 'Your browser did not copy it. Select the link, and copy it by hand.';
};

find('.faucet').hidden = !faucetUrl;
find('.faucet').onsubmit = async (event) => {
  event.preventDefault();
  const address = event.target.address.value.trim();
  const response = await fetch(faucetUrl, {
    method: 'POST',
    body: JSON.stringify({ address, units: 100, network: network() }),
  });
  const { error } = await response.json();
  find('.faucet output').textContent = error ?? `100 ${asset()} are there.`;
  bringIntoSight('.faucet');
};

for (const input of document.querySelectorAll('[name=network]')) {
  input.onchange = () => {
    emptyTill('Choose something, and its code appears here.');
    find('.own').hidden = true;
    showOffers();
  };
}

/** Requests only fail if the server has stopped. */
window.onunhandledrejection = () => {
  for (const place of document.querySelectorAll('.hint, .empty p')) {
    place.textContent = 'The shop is closed. Start it again, and reload this page.';
  }
};

/** Finds out whether the wallet is already open. Only one can run at a time, so the link to it is then hidden. */
const lookForWallet = () => find('iframe').contentWindow.location.replace(openAppUrl);

window.onmessage = ({ source, data }) => {
  if (source === find('iframe').contentWindow) find('.empty a').hidden = data.isOpen;
};
find('.empty a').href = appUrl;
window.onfocus = lookForWallet;
lookForWallet();
showOffers();
