/**
 * Sends any command to the wallet, and lists all answers.
 */
const { commands, launch } = JSON.parse(document.querySelector('#data').textContent);
const message = document.querySelector('textarea');
const log = document.querySelector('ol');

/**
 * Adds the text at the top, so the latest message comes first.
 */
function note(text) {
  const entry = document.createElement('li');
  entry.textContent = text;
  log.prepend(entry);
}

/**
 * Sends the text unparsed, so that malformed messages can be tried too.
 */
function send(text) {
  window.ReactNativeWebView.postMessage(text);
  note(`→ ${text}`);
}

for (const command of commands) {
  const button = Object.assign(document.createElement('button'), {
    textContent: command.command,
    className: 'light small',
  });
  button.addEventListener('click', () => {
    // The command also lands in the text field, where it can be edited and sent again.
    message.value = JSON.stringify(command);
    send(message.value);
  });
  document.querySelector('.commands').append(button);
}

document.querySelector('.send').addEventListener('click', () => send(message.value));

window.addEventListener('message', ({ data }) => {
  if (typeof data === 'string') note(`← ${data}`);
});

document.querySelector('pre').textContent = JSON.stringify(launch, null, 2);
// This comes last, when the listener is already in place, so that the wallet's answer to it gets
// listed.
send(JSON.stringify({ command: 'ready' }));
