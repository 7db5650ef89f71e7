/**
 * What the browser asks above the page, such as for its notifications. The Escape that closes such a question reaches the
 * page as well, in some browsers, and is not meant for the app.
 */
let isAsked = false;

/** Gives the answer. */
export async function asking<Answer>(question: Promise<Answer>): Promise<Answer> {
  isAsked = true;
  return question.finally(() => {
    isAsked = false;
  });
}

/** Whether Escape has just closed one. A question may also be left open, and then the next press is the app's. */
export function closesQuestion(): boolean {
  const wasAsked = isAsked;
  isAsked = false;
  return wasAsked;
}
