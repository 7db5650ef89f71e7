/**
 * Explains what hooks do with a transaction. The page tells the wallet its height, so that it gets enough space.
 */
const main = document.querySelector('main');
const tell = (message) => window.ReactNativeWebView.postMessage(JSON.stringify(message));

function add(tag, text, onClick) {
  const element = Object.assign(document.createElement(tag), { textContent: text });
  if (onClick) element.addEventListener('click', onClick);
  main.append(element);
  return element;
}

const decode = (hex = '') => new TextDecoder().decode(Uint8Array.from(hex.match(/../g) ?? [], (byte) => `0x${byte}`));

/** Explains the hooks that have run, or otherwise those that may run. */
function explain({ tx_data: transaction = {}, tx_metadata: metadata = {}, tx_hash: hash }) {
  const executions = (metadata.HookExecutions ?? []).map(({ HookExecution }) => HookExecution);
  if (transaction.TransactionType === 'SetHook')
    add(
      'p',
      'Hooks are small programs. These will look at all that your account sends and receives, and may refuse it.',
    );
  // This is the usual text above the slide of a review. It fits on one line, so that the slide stays in sight.
  else if (executions.length === 0) add('p', 'Hooks may refuse this.');
  for (const { HookAccount, HookResult, HookReturnString } of executions) {
    const verdict = HookResult === 3 ? 'accepted' : 'refused';
    add('p', `A hook of ${HookAccount} ${verdict} this transaction.`);
    if (HookReturnString) add('p', `It said: “${decode(HookReturnString)}”`);
  }
  for (const { HookEmission } of metadata.HookEmissions ?? []) {
    add('button', 'What the hook sent', () => tell({ command: 'tx', hash: HookEmission.EmittedTxnID })).className =
      'light small';
  }
  if (hash)
    add('button', 'Share', () => tell({ command: 'share', data: `Hooks of ${hash}` })).className = 'light small';
  const more = add('button', 'More about hooks', () =>
    tell({ command: 'browser', url: 'https://kelvo.example/hooks' }),
  );
  more.className = 'link';
  // For the same reason, this takes no line of its own.
  main.querySelector('p:last-of-type').append(' ', more);
}

window.addEventListener('message', ({ data }) => {
  if (typeof data !== 'string' || main.childElementCount > 0) return;
  explain(JSON.parse(data));
  // The empty page tells nothing, because the wallet would hide it, and the slide of a review would jump.
  new ResizeObserver(() => tell({ layout: { height: Math.ceil(main.getBoundingClientRect().height) } })).observe(main);
});

tell({ command: 'getparams' });
