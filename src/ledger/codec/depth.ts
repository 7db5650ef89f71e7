/**
 * Counts the objects around what is being read or written. Ledgers take 10 levels: more than the limit is no transaction
 * but an attempt to exhaust the stack.
 */
const limit = 32;

export class Depth {
  private level = 0;

  /** A failure ends the whole run, so only a success has to leave again. */
  enter(): void {
    this.level++;
    if (this.level > limit) throw new Error('The object is nested too deeply.');
  }

  leave(): void {
    this.level--;
  }
}
