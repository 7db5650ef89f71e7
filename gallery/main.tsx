/**
 * Shows the controls of the kit in all their states, without the app around them. The address chooses the page and the
 * theme, for example `?page=button&theme=royal`; an empty page name shows all pages. In a wide window the page is as
 * wide as a phone, and a menu stands beside it.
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
  // The kit measures the window when it loads. The window of the menu has the wrong size, so the kit isn't loaded
  // there.
  const { showExamples } = await import('./show-examples');
  const page = address.get('page') ?? 'button';
  const shown = Object.entries(pages).filter(([name]) => name === page || !page);
  const examples = shown.map(async ([name, load]) => [name, (await load()).examples] as const);
  await showExamples(root, await Promise.all(examples), address.get('theme') ?? 'light');
}
