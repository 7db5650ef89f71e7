/**
 * Resolves like `answer`, unless the signal is aborted first. In that case, it rejects with the signal's reason, and
 * the answer is ignored.
 */
export async function unless<T>(signal: AbortSignal, answer: Promise<T>): Promise<T> {
  const stop = new AbortController();
  const end = new Promise<never>((_, reject) => {
    if (signal.aborted) reject(signal.reason);
    signal.addEventListener('abort', () => reject(signal.reason), { signal: stop.signal });
  });
  return Promise.race([end, answer]).finally(() => stop.abort());
}
