/**
 * Tells listeners about the changes of a repository, in the right order.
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

  /** A listener may run within a write. If it throws, that must not undo the write. */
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
