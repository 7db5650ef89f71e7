/**
 * Every control of the kit in all its states, without the app around it. The address chooses what is shown, for example
 * `?page=button&theme=royal`; an empty name shows all pages. A wide window shows them in a phone's width, beside a menu.
 */
import { createRoot } from 'react-dom/client';
import { Menu } from './menu';
import type { Examples } from './show-examples';

const files = import.meta.glob<{ examples: Examples }>('./pages/*.tsx');
const pages = Object.fromEntries(
  Object.entries(files).map(([file, load]) => [file.replace(/^.*\/|\.tsx$/g, ''), load]),
);

const address = new URLSearchParams(location.search);
const root = createRoot(document.getElementById('root') as HTMLElement);

if (window === window.top && innerWidth > 500) root.render(<Menu pages={Object.keys(pages)} />);
else {
  // Sizes are measured when the kit loads, so it isn't loaded for the menu.
  const { showExamples } = await import('./show-examples');
  const page = address.get('page') ?? 'button';
  const shown = Object.entries(pages).filter(([name]) => name === page || !page);
  const examples = shown.map(async ([name, load]) => [name, (await load()).examples] as const);
  await showExamples(root, await Promise.all(examples), address.get('theme') ?? 'light');
}
