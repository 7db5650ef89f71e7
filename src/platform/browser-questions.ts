/**
 * Knows when the browser itself asks something, for example whether the page may show notifications. In some browsers,
 * the Escape that closes such a question reaches the page too, although it isn't meant for the app.
 */
let isAsked = false;

/** Waits for the answer to a question of the browser, and returns it. */
export async function asking<Answer>(question: Promise<Answer>): Promise<Answer> {
  isAsked = true;
  return question.finally(() => {
    isAsked = false;
  });
}

/**
 * Call this when Escape reaches the page. Returns `true` if the browser was asking something, because the key was meant
 * for its question. If people leave the question open, their next press is meant for the app.
 */
export function endQuestion(): boolean {
  const wasAsked = isAsked;
  isAsked = false;
  return wasAsked;
}
