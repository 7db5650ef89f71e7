/**
 * Limits how much a page may send to the app. A page that never stops would leave the app no time for anything else.
 */

/** The number of messages in a second. Pages that people really use send a few in a minute. */
const maxMessages = 300;
/** In characters. A longer message counts as several. */
const usualLength = 10_000;
const secondMs = 1000;

export class MessageBudget {
  private start = Number.NEGATIVE_INFINITY;
  private spent = 0;

  /** Counts a message. Returns `false` when the page has sent too much in this second. */
  spend(time: number, length = 0): boolean {
    if (time - this.start > secondMs) {
      this.start = time;
      this.spent = 0;
    }
    this.spent += 1 + length / usualLength;
    return this.spent <= maxMessages;
  }
}
