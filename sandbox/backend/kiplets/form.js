/**
 * The page of a Kiplet with a form. It gets a sign request from the backend, and tells the wallet to open it.
 */
const { fields, hasShare, button, submitTo } = JSON.parse(document.querySelector('#data').textContent);
const form = document.querySelector('form');
const answer = document.querySelector('output');

/** Milliseconds between two requests for the state of a sign request. */
const pause = 700;

/** The decimal separator in the user's language. */
const separator = (0.5).toLocaleString().includes(',') ? ',' : '.';

const tell = (message) => window.ReactNativeWebView.postMessage(JSON.stringify(message));

function create(tag, properties, ...children) {
  const element = Object.assign(document.createElement(tag), properties);
  element.append(...children);
  return element;
}

function inputOf({ name, value = '', kind, choices }) {
  if (choices) {
    const options = Object.entries(choices).map(([key, text]) => new Option(text, key, key === value, key === value));
    return create('select', { name }, ...options);
  }
  // The browser's own number field may drop the separator, so that 84,50 becomes 8450.
  const number = kind === 'number' ? { value: value.replace('.', separator), inputMode: 'decimal' } : {};
  const input = create('input', { name, value, ...number, autocomplete: 'off' });
  if (kind === 'destination') {
    Object.assign(input, { readOnly: true, placeholder: 'Choose somebody', className: 'code' });
    const choose = () => tell({ command: 'selectDestination' });
    input.addEventListener('click', choose);
    input.addEventListener('keydown', (event) => {
      if (event.key !== 'Enter' && event.key !== ' ') return;
      event.preventDefault();
      choose();
    });
  }
  if (kind === 'tag') Object.assign(input, { readOnly: true, placeholder: 'None', className: 'code' });
  return input;
}

/** Without a connection, returns an error to show, so that people can try again. */
async function post(address) {
  const body = JSON.stringify({ ...Object.fromEntries(new FormData(form)), separator });
  try {
    const response = await fetch(address, { method: 'POST', body });
    return await response.json();
  } catch {
    return { error: { message: 'There is no connection. Please try again.' } };
  }
}

/** Shows an answer below the form, and scrolls to it. */
function say(...content) {
  answer.replaceChildren(...content);
  answer.scrollIntoView({ block: 'nearest' });
}

/**
 * Removes an error when people change the form, because it was about the old content. Results have buttons, and stay.
 */
function removeError() {
  if (answer.childElementCount === 0) answer.textContent = '';
}

const createButton = (textContent, className, onclick) =>
  create('button', { type: 'button', textContent, className, onclick });

/** Shows the result, and a button that leads back to the wallet. */
function conclude(text, ...otherButtons) {
  const className = form.hidden ? '' : 'light';
  const back = createButton('Back to my wallet', className, () => tell({ command: 'close', refreshEvents: true }));
  say(text, back, ...otherButtons);
  // For half a second they ignore presses: the second half of a double click was meant for the form.
  for (const button of answer.children) button.animate({ pointerEvents: ['none', 'none'] }, 500);
  // The former button or field can't be used any more.
  if (document.hasFocus()) back.focus();
}

/** The form is hidden once it has been signed, so that the result takes its place. */
function showForm(isShown) {
  form.hidden = !isShown;
  document.querySelector('.intro').hidden = !isShown;
  answer.className = '';
}

function finish(text, ...otherButtons) {
  showForm(false);
  answer.className = 'done';
  conclude(text, ...otherButtons);
}

form.append(...fields.map((field) => create('label', { textContent: field.label }, inputOf(field))));
if (hasShare) {
  const card = create('p', { className: 'card share' });
  let latest;
  const update = async () => {
    const asked = post(`${submitTo}/share`);
    latest = asked;
    const { label, amount = '?', error } = await asked;
    if (latest === asked) card.replaceChildren(label ?? error.message, create('strong', { textContent: amount }));
  };
  form.append(card);
  form.addEventListener('input', update);
  update();
}
if (button) form.append(create('button', { textContent: button }));

form.addEventListener('input', removeError);
form.addEventListener('submit', async (event) => {
  event.preventDefault();
  answer.textContent = '';
  const answered = post(submitTo);
  const focused = document.activeElement;
  // Otherwise the second half of a double click would submit the form again.
  form.inert = true;
  const { uuid, message, error } = await answered;
  form.inert = false;
  if (uuid) tell({ command: 'openSignRequest', uuid });
  else if (message) finish(message);
  else {
    if (document.hasFocus()) focused.focus();
    say(error.message);
  }
});

/** Asks for the state until the ledger has a result. A signature alone doesn't mean that the payment was made. */
async function follow(uuid) {
  showForm(false);
  for (;;) {
    // If an answer gets lost, the next round asks again.
    const progress = fetch(`${submitTo}/${uuid}`).then((response) => response.json());
    const { message, isOver, isRefused, error } = await progress.catch(() => ({}));
    if (isRefused) {
      showForm(true);
      return conclude(message);
    }
    if (isOver) return finish(message, again);
    if (error) return conclude(error.message, again);
    if (message) say(message);
    await new Promise((resolve) => setTimeout(resolve, pause));
  }
}

const again = createButton('Once more', 'light', () => {
  say();
  showForm(true);
});

const events = {
  selectDestination({ destination }) {
    if (!destination) return;
    const [address, tag] = form.querySelectorAll('[readonly]');
    address.value = destination.address;
    tag.value = destination.tag ?? '';
    removeError();
  },
  payloadResolved({ reason, uuid }) {
    if (reason === 'SIGNED') follow(uuid);
    else conclude('You declined. Nothing has happened.');
  },
};

window.addEventListener('message', ({ data }) => {
  if (typeof data !== 'string') return;
  const event = JSON.parse(data);
  events[event.method]?.(event);
});

tell({ command: 'ready' });
