/**
 * Parts of the app that the first screen doesn't need. They are loaded right after it, even if nobody needs them yet: a page
 * may stay open for weeks, and after an update the server no longer has the files of the old version.
 */

export class PartMissing extends Error {
  /** `isGone`: the server answers, but without this part. It has a newer version, and only a restart loads that one. */
  constructor(
    readonly isGone: boolean,
    options?: ErrorOptions,
  ) {
    const advice = isGone ? 'Kelvo was updated. Start it again.' : 'Check your connection and try again.';
    super(`A part of Kelvo did not load. ${advice}`, options);
  }
}

/** After so many milliseconds without an answer, the server counts as unreachable. */
const patience = 10_000;

const parts: (() => Promise<unknown>)[] = [];

/** Returns a function that loads the part once. After a failure, the next call tries again. */
export function latePart<Part>(load: () => Promise<Part>): () => Promise<Part> {
  let loading: Promise<Part> | undefined;
  const loadOnce = () => {
    loading ??= loadWhenReachable(load).catch((failure) => {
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

/** Firefox never loads a file again that has failed once. So the app doesn't even try while the server is unreachable. */
async function loadWhenReachable<Part>(load: () => Promise<Part>): Promise<Part> {
  if (!(await isServerReachable())) throw new PartMissing(false);
  return loadPart(load);
}

/** Tries twice: when a phone changes to another network, what is loading fails. */
export async function loadPart<Part>(load: () => Promise<Part>): Promise<Part> {
  try {
    return await load();
  } catch (cause) {
    if (!(await isServerReachable())) throw new PartMissing(false, { cause });
  }
  return load().catch((cause) => {
    throw new PartMissing(true, { cause });
  });
}

let question: Promise<boolean> | undefined;

/**
 * Resolves to `true` if the server of the app answers, no matter with which version. Tests outside a browser need no
 * server.
 */
export function isServerReachable(): Promise<boolean> {
  if (!('location' in globalThis)) return Promise.resolve(true);
  question ??= fetch(location.pathname, { method: 'HEAD', cache: 'no-store', signal: AbortSignal.timeout(patience) })
    .then(
      ({ status }) => status < 500,
      () => false,
    )
    .finally(() => {
      question = undefined;
    });
  return question;
}
