/**
 * Draws the phone in a wide window, with its keys beside it.
 */
import './phone.css';
import { openLink, pressBack, switchScreenReader } from './controls';

/**
 * The size of the screen in points. It gets smaller in a small window, but only as long as everything has room on it.
 * After that, the page scrolls.
 */
const widths = { least: 320, most: 390 };
const heights = { least: 620, most: 844 };
/** The room for the phone's rim and some space around it, in points. */
const margin = 40;
/** The height of the keys in points, when they are below the phone in a narrow window. */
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

  // If people zoom or have chosen larger letters, the phone gets larger, too. It doesn't shrink to fit the window.
  // Firefox can also enlarge letters only. It then does the same on the phone's screen, so the phone keeps its size.
  const phone = find<HTMLElement>('.phone');
  const scale = letterSize(document.documentElement) / letterSize(phone);
  const below = matchMedia('(max-width: 760px)').matches ? keysHeight : 0;
  const width = sizeFor(window.innerWidth / scale, widths);
  const height = sizeFor(window.innerHeight / scale - below, heights);
  Object.assign(screen.style, { width: `${width}px`, height: `${height}px` });
  phone.style.transform = `scale(${scale})`;
  // Scaling doesn't change the room that an element takes on the page, so the margin makes up for it.
  phone.style.margin = [phone.offsetHeight, phone.offsetWidth].map((side) => `${((scale - 1) * side) / 2}px`).join(' ');

  const giveKeyboard = () => screen.contentWindow?.focus();
  screen.addEventListener('load', giveKeyboard);
  screen.src = location.href;
  forgetLink();

  find('.back').addEventListener('click', () => {
    pressBack(screen);
    // With the focus on the phone, a screen reader names the screen that has appeared.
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
    // The field isn't marked as required, because a screen reader would call it "invalid" from the start. If people
    // press twice to open a link, they go on at the phone, which may ask for the passcode.
    if (!field.value && !hasOpened) return field.focus();
    if (field.value) openLink(screen, field.value);
    field.value = '';
    hasOpened = true;
    giveKeyboard();
  });
  // When people press a key of the phone or the background around it, they go on typing on the phone.
  find('.desk').addEventListener('mousedown', (event) => {
    if ((event.target as Element).closest('.link')) return;
    event.preventDefault();
    giveKeyboard();
  });
}

/** Removes the link from the page's address. The phone gets the link that the page was opened with only once. */
function forgetLink(): void {
  const address = new URL(location.href);
  address.searchParams.delete('link');
  history.replaceState(history.state, '', address);
}
