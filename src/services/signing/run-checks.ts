/**
 * Runs several checks. All of them start at once, so that people only wait for the slowest answer. Their questions and
 * errors come in the order of the list, and the first error ends the run.
 */
export async function runChecks<Question>(
  checks: readonly ((ask: (question: Question) => Promise<void>) => Promise<unknown>)[],
  ask: (question: Question) => Promise<void>,
): Promise<void> {
  let last: Promise<unknown> = Promise.resolve();
  for (const check of checks) {
    const earlier = last;
    const found = check((question) => earlier.then(() => ask(question)));
    // This avoids an "unhandled rejection". The error is thrown below, when its turn comes.
    found.catch(() => {});
    last = earlier.then(() => found);
  }
  await last;
}
