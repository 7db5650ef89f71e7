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
/** The milliseconds after which people notice that they wait, and after which a part counts as missing. */
const [noticeable, longestWait] = [250, 20_000];

const parts: (() => Promise<unknown>)[] = [];

interface LatePart<Part> {
  /** For people who have opened something. */
  (): Promise<Part>;
  /** Loads the part before people need it, and tells them nothing. */
  inAdvance(): Promise<Part>;
}

/** Tells people that something loads, and returns the function that ends this. */
let showLoading = () => () => {};

export function showLoadingWith(show: typeof showLoading): void {
  showLoading = show;
}

/**
 * Waits for a part that people need now. They see that it loads. After 20 seconds it counts as missing, although it may
 * still arrive.
 */
export function whileLoading<Part>(part: Promise<Part>, obstacle: Obstacle = 'unreachable'): Promise<Part> {
  let end = () => {};
  const soon = setTimeout(() => {
    end = showLoading();
  }, noticeable);
  let late: ReturnType<typeof setTimeout> | undefined;
  const tooLate = new Promise<never>((_, reject) => {
    late = setTimeout(() => reject(new PartMissing(obstacle)), longestWait);
  });
  return Promise.race([part, tooLate]).finally(() => {
    clearTimeout(soon);
    clearTimeout(late);
    end();
  });
}

/**
 * Returns a function that loads the part once. After a failure, the next call tries again.
 *
 * Firefox never loads a file again that has failed once. So the app doesn't even try while the server is unreachable.
 */
export function latePart<Part>(load: () => Promise<Part>): LatePart<Part> {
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
  let obstacle: Obstacle = 'unreachable';
  const open = async () => {
    try {
      return await whileLoading(loadOnce(), obstacle);
    } catch (failure) {
      // The browser still waits for this file, and won't ask for it again before the next start.
      if (loading) obstacle = 'unknown';
      throw failure;
    }
  };
  return Object.assign(open, { inAdvance: loadOnce });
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
