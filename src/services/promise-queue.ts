/**
 * Runs tasks in order, only a few at the same time.
 */
import { randomUUID } from '#/base/random';

type Task = () => unknown;

export class PromiseQueue {
  /** The tasks that haven't started yet. */
  private readonly queue = new Map<string, Task>();
  private activeCount = 0;

  constructor(readonly concurrency: number) {}

  /** Resolves like the task, when it has had its turn. */
  run<Result>(task: () => Promise<Result>): Promise<Result> {
    return new Promise((resolve, reject) => this.enqueue(randomUUID(), () => task().then(resolve, reject)));
  }

  /** Does nothing if a task with the same key is already waiting. Errors of the task are ignored. */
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
      // Tasks report their own errors. The next task must run in any case.
    } finally {
      this.activeCount -= 1;
      void this.runNext();
    }
  }
}
