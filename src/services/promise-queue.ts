/**
 * Runs tasks in the order in which they came, a few at a time. Tasks deal with their own failures.
 */
type Task = () => unknown;

export class PromiseQueue {
  /** Those that wait. */
  private readonly queue = new Map<string, Task>();
  private activeCount = 0;

  constructor(readonly concurrency: number) {}

  /** Unless a task with this key is waiting already. */
  enqueue(key: string, task: Task): void {
    if (this.queue.has(key)) return;
    this.queue.set(key, task);
    void this.runNext();
  }

  private async runNext(): Promise<void> {
    const [next] = this.queue;
    if (!next || this.activeCount >= this.concurrency) return;
    const [key, task] = next;
    this.queue.delete(key);
    this.activeCount += 1;
    try {
      await task();
    } catch {
      // Told to nobody: the next task has nothing to do with it.
    } finally {
      this.activeCount -= 1;
      void this.runNext();
    }
  }
}
