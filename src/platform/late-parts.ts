/**
 * Parts of the app that the first screen doesn't need. They are loaded right after it, even if nobody needs them yet: a
 * page may stay open for weeks, and after an update the server no longer has the files of the old version.
 */

/**
 * Why a part is missing: the server is unreachable, or it has another version of the app, or neither. In the last case
 * something in the browser blocks the part, or Firefox remembers that it has failed once.
 */
export type Obstacle = 'unreachable' | 'updated' | 'unknown';

const advice: Record<Obstacle, string> = {
  unreachable: 'Check your connection and try again.',
  updated: 'Kelvo was updated. Start it again.',
  unknown: 'Start Kelvo again.',
};

export class PartMissing extends Error {
  constructor(
    readonly obstacle: Obstacle,
    options?: ErrorOptions,
  ) {
    super(`A part of Kelvo did not load. ${advice[obstacle]}`, options);
  }
}

/** After so many milliseconds without an answer, the server counts as unreachable. */
const patience = 10_000;

const parts: (() => Promise<unknown>)[] = [];

/**
 * Returns a function that loads the part once. After a failure, the next call tries again.
 *
 * Firefox never loads a file again that has failed once. So the app doesn't even try while the server is unreachable.
 */
export function latePart<Part>(load: () => Promise<Part>): () => Promise<Part> {
  let loading: Promise<Part> | undefined;
  const loadOnce = async () => {
    const obstacle = loading ? undefined : await findObstacle();
    // A later call may have loaded the part while this one waited for an answer.
    if (!loading && obstacle === 'unreachable') throw new PartMissing('unreachable');
    loading ??= loadPart(load).catch((failure) => {
      loading = undefined;
      throw failure;
    });
    return loading;
  };
  parts.push(loadOnce);
  return loadOnce;
}

/** Loads all late parts. A part that fails now is loaded when people need it. */
export async function loadLateParts(): Promise<void> {
  await Promise.allSettled(parts.map((loadOnce) => loadOnce()));
}

/** Tries twice: when a phone changes to another network, what is loading fails. */
export async function loadPart<Part>(load: () => Promise<Part>): Promise<Part> {
  try {
    return await load();
  } catch (cause) {
    const obstacle = await findObstacle();
    if (obstacle === 'unreachable') throw new PartMissing(obstacle, { cause });
    return load().catch(() => {
      throw new PartMissing(obstacle, { cause });
    });
  }
}

let question: Promise<Obstacle> | undefined;

/**
 * Asks the server for the app's page, and compares its version with the running one. Call it when a part is missing.
 * Tests outside a browser need no server.
 */
export function findObstacle(): Promise<Obstacle> {
  if (!('location' in globalThis)) return Promise.resolve('unknown');
  question ??= askServer();
  // Only parts that are needed at the same moment share a question. A request can get lost, and people who need a part
  // later must not wait for its answer.
  queueMicrotask(() => {
    question = undefined;
  });
  return question;
}

const askServer = (): Promise<Obstacle> =>
  fetch(location.pathname, { cache: 'no-store', signal: AbortSignal.timeout(patience) })
    .then(async (answer) => (answer.ok ? obstacleIn(await answer.text()) : 'unreachable'))
    .catch(() => 'unreachable');

/** The name of the app's first script contains a hash of all scripts, so it changes with each version. */
function obstacleIn(page: string): Obstacle {
  const script = document.querySelector('script[type="module"]')?.getAttribute('src');
  if (script && page.includes(script)) return 'unknown';
  // A page without such a script isn't the app's. For instance, a hotel's network asks people to sign in.
  return page.includes('type="module"') ? 'updated' : 'unreachable';
}
