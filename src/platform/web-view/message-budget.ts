/**
 * How much a page may tell the app. One that never stops would leave it no time for anything else.
 */

/** In a second. Pages that people use send a few in a minute. */
const maxMessages = 300;
/** Characters. A longer message counts as several. */
const usualLength = 10_000;
const secondMs = 1000;

export class MessageBudget {
  private start = Number.NEGATIVE_INFINITY;
  private spent = 0;

  /** Answers whether this message was still within the budget. */
  spend(time: number, length = 0): boolean {
    if (time - this.start > secondMs) {
      this.start = time;
      this.spent = 0;
    }
    this.spent += 1 + length / usualLength;
    return this.spent <= maxMessages;
  }
}
