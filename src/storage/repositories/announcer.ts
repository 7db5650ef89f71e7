/**
 * Tells listeners of a repository's changes, in the order in which they came.
 */
import { LoggerService } from '#/base/logger';

type Listener<Arguments extends unknown[]> = (...args: Arguments) => void;

const logger = LoggerService.createLogger('Repository');

export class Announcer<Events extends Record<keyof Events, unknown[]>> {
  private readonly listeners: { [Event in keyof Events]?: Set<Listener<Events[Event]>> } = {};

  on<Event extends keyof Events>(event: Event, listener: Listener<Events[Event]>): this {
    this.listeners[event] ??= new Set();
    this.listeners[event].add(listener);
    return this;
  }

  off<Event extends keyof Events>(event: Event, listener: Listener<Events[Event]>): this {
    this.listeners[event]?.delete(listener);
    return this;
  }

  /** Some events come from within a write: a listener's failure stays its own, or it would undo that write. */
  protected emit<Event extends keyof Events>(event: Event, ...args: Events[Event]): void {
    for (const listener of [...(this.listeners[event] ?? [])]) {
      try {
        listener(...args);
      } catch (failure) {
        logger.error(String(event), failure);
      }
    }
  }
}
