/**
 * The phone that is drawn in a wide window, with its keys beside it.
 */
import './phone.css';
import { openLink, pressBack, switchScreenReader } from './controls';

/** The screen in points. A small window gets a smaller one, as long as everything has room on it; then the page scrolls. */
const widths = { least: 320, most: 390 };
const heights = { least: 620, most: 844 };
/** The phone's rim and some air around it. */
const margin = 40;
/** What the keys take of a narrow window, in which they stand below the phone. */
const keysHeight = 62;

const sizeFor = (room: number, { least, most }: typeof widths) => Math.min(most, Math.max(least, room - margin));
const letterSize = (element: Element) => Number.parseFloat(getComputedStyle(element).fontSize);

const page = `
  <main class="desk">
    <div class="phone"><iframe title="Kelvo" allow="camera; clipboard-read; clipboard-write"></iframe></div>
    <aside class="controls">
      <button type="button" class="back">Back</button>
      <form class="link">
        <label for="link">Open a link on the phone</label>
        <input id="link" inputmode="url" autocomplete="off" spellcheck="false" placeholder="https://">
        <button>Open</button>
      </form>
      <label class="switch">
        <input type="checkbox" role="switch"> Screen reader
        <small>Nothing needs dragging then.</small>
      </label>
    </aside>
  </main>`;

export function showPhone(): void {
  document.body.innerHTML = page;
  const find = <Kind extends Element>(selector: string) => document.querySelector(selector) as Kind;
  const screen = find<HTMLIFrameElement>('iframe');

  // Whoever has chosen larger letters, or zooms, gets a larger phone: it never shrinks to fit the window. Where Firefox
  // enlarges nothing but letters, it does so on the phone as well, and that one keeps its size.
  const phone = find<HTMLElement>('.phone');
  const scale = letterSize(document.documentElement) / letterSize(phone);
  const below = matchMedia('(max-width: 760px)').matches ? keysHeight : 0;
  const width = sizeFor(window.innerWidth / scale, widths);
  const height = sizeFor(window.innerHeight / scale - below, heights);
  Object.assign(screen.style, { width: `${width}px`, height: `${height}px` });
  phone.style.transform = `scale(${scale})`;
  // Its neighbours make room for it.
  phone.style.margin = [phone.offsetHeight, phone.offsetWidth].map((side) => `${((scale - 1) * side) / 2}px`).join(' ');

  const giveKeyboard = () => screen.contentWindow?.focus();
  screen.addEventListener('load', giveKeyboard);
  screen.src = location.href;
  forgetLink();

  find('.back').addEventListener('click', () => {
    pressBack(screen);
    // There a screen reader names what has come.
    giveKeyboard();
  });
  find<HTMLInputElement>('.switch input').addEventListener('change', ({ target }) =>
    switchScreenReader(screen, (target as HTMLInputElement).checked),
  );
  const field = find<HTMLInputElement>('#link');
  let hasOpened = false;
  find<HTMLButtonElement>('.link button').addEventListener('click', ({ detail }) => {
    hasOpened &&= detail > 1;
  });
  find('.link').addEventListener('submit', (event) => {
    event.preventDefault();
    // A screen reader would call a field that requires something "invalid" from the start. Whoever has just opened a link, and
    // presses twice, goes on at the phone: it may ask for the passcode.
    if (!field.value && !hasOpened) return field.focus();
    if (field.value) openLink(screen, field.value);
    field.value = '';
    hasOpened = true;
    giveKeyboard();
  });
  // Whoever presses a key of the phone, or the ground around it, goes on typing on the phone.
  find('.desk').addEventListener('mousedown', (event) => {
    if ((event.target as Element).closest('.link')) return;
    event.preventDefault();
    giveKeyboard();
  });
}

/** The link that the page was opened with goes to the phone, once. */
function forgetLink(): void {
  const address = new URL(location.href);
  address.searchParams.delete('link');
  history.replaceState(history.state, '', address);
}
