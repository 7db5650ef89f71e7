/**
 * Notices that the backend is away: it can't be reached, or leaves a question without an answer. Nobody tells when it is
 * back, so it is asked every few seconds until then. Whoever shows something of the backend follows "back", and asks for
 * what is missing.
 */
import EventEmitter from 'eventemitter3';
import { isRecent } from '#/base/is-recent';
import { helpful } from '#/base/within';
import { growingPause } from '#/platform/growing-pause';
import { ApiError } from './api-error';

interface Events {
  /** It is time for a question that shows whether the backend is back. */
  doubt: [];
  back: [];
}

/** In seconds. */
const LONGEST_PAUSE = 6;
/**
 * In milliseconds. If the backend is away again so soon, the pauses go on growing. It may answer everything except what
 * is missing.
 */
const RELAPSE = 60_000;

class Presence extends EventEmitter<Events> {
  /** Runs while the backend is away. */
  private timer?: ReturnType<typeof setTimeout>;
  private doubts = 0;
  /** How often the backend was away again soon after its return. */
  private relapses = 0;
  private backAt = 0;

  /** Call it with the answer to each call. */
  watch(answer: Promise<unknown>): void {
    helpful(answer.then(() => true, isRefusal))
      .catch(() => false)
      .then((isThere) => (isThere ? this.returned() : this.leave()));
  }

  private leave(): void {
    if (this.timer) return;
    this.relapses = isRecent(Date.now() - this.backAt, RELAPSE) ? this.relapses + 1 : 0;
    this.doubts = this.relapses;
    this.doubt();
  }

  private doubt(): void {
    this.doubts += 1;
    this.timer = setTimeout(
      () => {
        this.doubt();
        this.emit('doubt');
      },
      growingPause(this.doubts, Math.max(LONGEST_PAUSE, 2 ** this.relapses)),
    );
  }

  private returned(): void {
    if (!this.timer) return;
    clearTimeout(this.timer);
    this.timer = undefined;
    this.backAt = Date.now();
    this.emit('back');
  }
}

/** The first HTTP status with which a server says that the backend behind it can't answer. */
const unreachable = 502;

/** `true` if the failure comes from the backend itself. Servers in between don't know its error codes. */
const isRefusal = (failure: unknown) =>
  failure instanceof ApiError && failure.code > 0 && Number(failure.status) < unreachable;

export const BackendPresence = new Presence();
