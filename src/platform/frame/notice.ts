/**
 * A page with one message and one button.
 */
import './page.css';

/** For the moments when no app is running. */
export function showNotice(text: string, action: string, onPress: () => void): void {
  document.body.replaceChildren();
  cover(text, action, onPress);
}

/** Covers the page until the returned function is called. */
export function cover(text: string, action: string, onPress: () => void): () => void {
  const message = document.createElement('p');
  message.textContent = text;
  const button = document.createElement('button');
  button.textContent = action;
  button.addEventListener('click', onPress);
  const notice = document.createElement('main');
  notice.className = 'notice';
  notice.setAttribute('role', 'alert');
  notice.append(message, button);
  document.body.append(notice);
  return () => notice.remove();
}
