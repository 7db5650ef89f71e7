/**
 * The phone that is drawn in a wide window, with its keys beside it.
 */
import './phone.css';
import { openLink, pressBack, switchScreenReader } from './controls';

/** The screen in points. A low window gets a shorter one, as long as everything has room on it. */
const width = 390;
const tallest = 844;
const shortest = 700;
/** The phone's rim and some air around it. */
const margin = 56;
/** What the keys take of a narrow window, in which they stand below the phone. */
const keysHeight = 62;

const page = `
  <main class="desk">
    <div class="phone"><iframe title="Kelvo" allow="camera; clipboard-read; clipboard-write"></iframe></div>
    <aside class="controls">
      <button type="button" class="back">Back</button>
      <form class="link">
        <label for="link">Open a link on the phone</label>
        <input id="link" inputmode="url" autocomplete="off" spellcheck="false" placeholder="https://" required>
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

  const isNarrow = matchMedia('(max-width: 760px)');
  const room = () => window.innerHeight - (isNarrow.matches ? keysHeight : 0);
  const height = Math.min(tallest, Math.max(shortest, room() - margin));
  Object.assign(screen.style, { width: `${width}px`, height: `${height}px` });
  const phone = find<HTMLElement>('.phone');
  const scaleToWindow = () => {
    const scale = Math.min(1, room() / (height + margin), window.innerWidth / (width + margin));
    phone.style.transform = `scale(${scale})`;
    // Its neighbours close up to what is left of it.
    const [vertical, horizontal] = [phone.offsetHeight, phone.offsetWidth].map((size) => ((scale - 1) * size) / 2);
    phone.style.margin = `${vertical}px ${horizontal}px`;
  };
  window.addEventListener('resize', scaleToWindow);
  scaleToWindow();

  const giveKeyboard = () => screen.contentWindow?.focus();
  screen.addEventListener('load', giveKeyboard);
  screen.src = location.href;
  forgetLink();

  find('.back').addEventListener('click', () => pressBack(screen));
  find<HTMLInputElement>('.switch input').addEventListener('change', ({ target }) =>
    switchScreenReader(screen, (target as HTMLInputElement).checked),
  );
  find('.link').addEventListener('submit', (event) => {
    event.preventDefault();
    const field = find<HTMLInputElement>('#link');
    openLink(screen, field.value);
    field.value = '';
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
