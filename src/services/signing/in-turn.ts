/**
 * For checks that ask others first, and then perhaps people. All look at once, so that nobody waits for more than the slowest
 * answer; they are heard one after another, and the first that speaks against it ends them.
 */
export async function inTurn<Question>(
  checks: readonly ((ask: (question: Question) => Promise<void>) => Promise<unknown>)[],
  ask: (question: Question) => Promise<void>,
): Promise<void> {
  let last: Promise<unknown> = Promise.resolve();
  for (const check of checks) {
    const earlier = last;
    const found = check((question) => earlier.then(() => ask(question)));
    // It is heard in its turn.
    found.catch(() => {});
    last = earlier.then(() => found);
  }
  await last;
}
