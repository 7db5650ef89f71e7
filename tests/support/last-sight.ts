/**
 * Saves a picture and the text of each page when a test fails, and names these files in the error message.
 */
import { mkdir, writeFile } from 'node:fs/promises';
import { basename, resolve } from 'node:path';
import type { RunnerTask } from 'vitest';

/** The functions of a page that the drivers of both browsers have. */
interface Sight {
  screenshot(): Promise<Uint8Array>;
  frames(): { evaluate(read: () => string): Promise<string> }[];
}

const folder = resolve('.cache/failed-tests');

// biome-ignore lint/performance/useDomNodeTextContent: `innerText` has only the visible text, with its line breaks.
const readText = () => document.body.innerText;

/** The time that a page has to answer, in milliseconds. A page that has crashed never answers. */
const patience = 5000;

const soon = <Result>(answer: Promise<Result>): Promise<Result | undefined> =>
  Promise.race([answer, new Promise<undefined>((resolve) => setTimeout(resolve, patience))]).catch(() => undefined);

/** Call it before the pages are closed. Returns the text that it has added to the error messages. */
export async function keepSight({ name, file, result }: RunnerTask, pages: Sight[]): Promise<string> {
  await mkdir(folder, { recursive: true });
  const title = `${basename(file.name, '.test.ts')} ${name}`.replace(/[^\w]+/g, '-').slice(0, 100);
  const places = await Promise.all(
    pages.map(async (page, index) => {
      const place = resolve(folder, pages.length > 1 ? `${title}-${index + 1}` : title);
      const picture = await soon(page.screenshot());
      const texts = await Promise.all(page.frames().map((frame) => soon(frame.evaluate(readText))));
      if (picture) await writeFile(`${place}.png`, picture);
      await writeFile(`${place}.txt`, texts.join('\n\n'));
      return `${place}.png and .txt`;
    }),
  );
  const hint = `\nOn the screen was: ${places.join(', ')}`;
  for (const error of result?.errors ?? []) {
    if (error.cause?.message === 'Matcher did not succeed in time.') error.message += '\nThe test has waited in vain.';
    error.message += hint;
  }
  return hint;
}
