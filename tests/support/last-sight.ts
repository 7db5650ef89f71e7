/**
 * What was on the screen when a test failed: a picture and the text of each page, named in the failure's message.
 */
import { mkdir, writeFile } from 'node:fs/promises';
import { basename, resolve } from 'node:path';
import type { RunnerTask } from 'vitest';

/** As both drivers have it. */
interface Sight {
  screenshot(): Promise<Uint8Array>;
  frames(): { evaluate(read: () => string): Promise<string> }[];
}

const folder = resolve('.cache/failed-tests');

// biome-ignore lint/performance/useDomNodeTextContent: only what can be seen, and in its lines.
const readText = () => document.body.innerText;

/** Milliseconds. A page that has died never answers. */
const patience = 5000;

const soon = <Result>(answer: Promise<Result>): Promise<Result | undefined> =>
  Promise.race([answer, new Promise<undefined>((resolve) => setTimeout(resolve, patience))]).catch(() => undefined);

/** Before the pages close. Answers what it has added to the messages. */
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
  for (const error of result?.errors ?? []) error.message += hint;
  return hint;
}
