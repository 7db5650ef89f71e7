/**
 * Describes each dialog by all its texts, so that screen readers say a question as a whole when it opens.
 */

/** Matches the texts of the app, and those of the phone's own dialogs. */
const texts = '[dir="auto"], h2, p';

/**
 * People hear the text of such an element when they reach it, or when it changes. The headings of the app name the dialog
 * and its parts.
 */
const parts = '[role], [aria-live], [aria-hidden="true"], button, a, label, h1';

let count = 0;

/** Returns the id of the text. Gives it one if it has none. */
export function identify(text: HTMLElement): string {
  if (!text.id) {
    count += 1;
    text.id = `text-${count}`;
  }
  return text.id;
}

/** Returns `true` if screen readers say the text with the field that gets the focus as soon as the dialog opens. */
function isToldByField({ id, textContent }: HTMLElement, first: Element | null): boolean {
  const labels = first?.ariaLabel?.split('. ') ?? [];
  const descriptions = first?.getAttribute('aria-describedby')?.split(' ') ?? [];
  return labels.includes(textContent) || descriptions.includes(id);
}

function describe(dialog: HTMLElement): void {
  const first = dialog.querySelector('[data-first]');
  const told = [...dialog.querySelectorAll<HTMLElement>(texts)].filter(
    (text) => text.textContent && text.closest(parts) === dialog && !isToldByField(text, first),
  );
  if (told.length > 0) dialog.setAttribute('aria-describedby', told.map(identify).join(' '));
  else dialog.removeAttribute('aria-describedby');
}

const described = new WeakSet<Element>();

/** Starts to describe the dialog. Its texts may change while it is open. */
export function keepDescribed(dialog: HTMLElement | null): void {
  if (!dialog || described.has(dialog)) return;
  described.add(dialog);
  new MutationObserver(() => describe(dialog)).observe(dialog, { childList: true, subtree: true });
  // Buttons that are drawn together with the dialog only get their role a moment later.
  queueMicrotask(() => describe(dialog));
}
