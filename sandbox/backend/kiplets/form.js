/**
 * The page of a Kiplet with a form. It asks the backend for a sign request, and the wallet to open it.
 */
const { fields, share, unit, button, submitTo } = JSON.parse(document.querySelector('#data').textContent);
const form = document.querySelector('form');
const answer = document.querySelector('output');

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
  const type = kind === 'number' ? { type: 'number', min: 0, step: 'any', inputMode: 'decimal' } : {};
  const input = create('input', { name, value, ...type, autocomplete: 'off' });
  if (kind === 'destination') {
    Object.assign(input, { readOnly: true, placeholder: 'Choose somebody', className: 'code' });
    input.addEventListener('click', () => tell({ command: 'selectDestination', ignoreDestinationTag: true }));
  }
  return input;
}

/** Says what came of it, with a way back to the wallet. */
function conclude(text) {
  const back = create('button', { type: 'button', className: 'light', textContent: 'Back to my wallet' });
  back.addEventListener('click', () => tell({ command: 'close', refreshEvents: true }));
  answer.replaceChildren(text, back);
}

form.append(...fields.map((field) => create('label', { textContent: field.label }, inputOf(field))));
if (share) {
  const amount = create('strong', {});
  const update = () => {
    const part = form.elements[share.total].value / Math.max(1, form.elements[share.people].value);
    amount.textContent = `${Number(part.toFixed(2))} ${unit}`;
  };
  form.append(create('p', { className: 'card share' }, share.label, amount));
  form.addEventListener('input', update);
  update();
}
if (button) form.append(create('button', { textContent: button }));

form.addEventListener('submit', async (event) => {
  event.preventDefault();
  answer.textContent = '';
  const values = Object.fromEntries(new FormData(form));
  const response = await fetch(submitTo, { method: 'POST', body: JSON.stringify(values) });
  const { uuid, message, error } = await response.json();
  if (uuid) tell({ command: 'openSignRequest', uuid });
  else if (message) conclude(message);
  else answer.textContent = error.message;
});

const events = {
  selectDestination({ destination }) {
    if (destination) form.querySelector('[readonly]').value = destination.address;
  },
  payloadResolved({ reason }) {
    conclude(reason === 'SIGNED' ? 'Signed. Thank you!' : 'You declined. Nothing has happened.');
  },
};

window.addEventListener('message', ({ data }) => {
  if (typeof data !== 'string') return;
  const event = JSON.parse(data);
  events[event.method]?.(event);
});

tell({ command: 'ready' });
