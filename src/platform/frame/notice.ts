/**
 * Shows messages of the page itself, for the moments when no app is running or when the app can't go on.
 */
import './page.css';

type Button = [label: string, onPress: () => void];

/** Replaces the app by a message with one button. */
export function showNotice(text: string, ...button: Button): void {
  document.body.replaceChildren(drawNotice(text, button));
}

let isAsked = false;

/** `true` while a question stands above the app. Keys and the Back button aren't meant for the app then. */
export const isAskedAboveApp = (): boolean => isAsked;

/**
 * Asks above the running app, which nobody can use meanwhile, and resolves to the label of the pressed button. The app
 * is still there afterwards.
 */
export function askAboveApp<Label extends string>(text: string, ...labels: Label[]): Promise<Label> {
  const { body } = document;
  body.inert = isAsked = true;
  return new Promise((resolve) => {
    const answer = (label: Label) => {
      notice.remove();
      body.inert = isAsked = false;
      resolve(label);
    };
    const notice = drawNotice(text, ...labels.map((label): Button => [label, () => answer(label)]));
    notice.classList.add('question');
    // Not in the body, because a notice that ends the app would remove the question.
    body.after(notice);
  });
}

function drawNotice(text: string, ...buttons: Button[]): HTMLElement {
  const message = document.createElement('p');
  message.textContent = text;
  const notice = document.createElement('main');
  notice.className = 'notice';
  notice.setAttribute('role', 'alert');
  notice.append(message);
  for (const [label, onPress] of buttons) {
    const button = document.createElement('button');
    button.textContent = label;
    button.addEventListener('click', onPress);
    notice.append(button);
  }
  return notice;
}
