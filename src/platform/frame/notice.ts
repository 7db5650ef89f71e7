/**
 * Shows a page with one message and one button, for the moments when no app is running.
 */
import './page.css';

export function showNotice(text: string, action: string, onPress: () => void): void {
  const message = document.createElement('p');
  message.textContent = text;
  const button = document.createElement('button');
  button.textContent = action;
  button.addEventListener('click', onPress);
  const notice = document.createElement('main');
  notice.className = 'notice';
  notice.setAttribute('role', 'alert');
  notice.append(message, button);
  document.body.replaceChildren(notice);
}
