/**
 * How the app treats a backend that is slow, broken or away:
 *
 * - Each question waits for its answer, and a late one counts. While the backend is silent, only the oldest question is
 *   repeated, one every 8 seconds, or more rarely if its answers usually take long. If the backend has answered a later
 *   question, the earlier ones are probably lost, and are repeated, too.
 * - After a failure, people go on without an answer. The app then asks for it by itself, in pauses that grow to a minute.
 *   When it has come, "back" is told: whoever shows something of the backend asks for what is missing.
 */
import EventEmitter from 'eventemitter3';
import { AppService, AppStateStatus } from '#/app/state/app-service';
import { isRecent } from '#/base/is-recent';
import { needed } from '#/base/within';
import { growingPause } from '#/platform/growing-pause';
import { ApiError } from './api-error';
import { type BackendReply, readReply } from './api-reply';
import { AuthenticationService, LockStatus } from './authentication-service';

/**
 * A question may be lost if it has waited twice as long as answers usually take. These are the limits of that time, in
 * milliseconds.
 */
const [SHORTEST, LONGEST] = [8000, 20_000];
/** Browsers keep six connections to one server. The sixth belongs to the stream of push messages. */
const MOST_CONNECTIONS = 5;
/** In seconds. */
const LONGEST_PAUSE = 60;
/** Milliseconds. Nobody waits so long for an answer, so the device has slept if one seems to have taken longer. */
const SLEEP = 100_000;

/** Sends a request. Resolves when the answer begins, although the rest of it may take long on a slow line. */
type Send = (end: AbortSignal) => Promise<Response>;

interface Question {
  /** When it was last asked. */
  since: number;
  /** The requests that may still be answered. The first one comes first. */
  attempts: AbortController[];
  /** `true` if the backend has answered a later one. `false` if it was repeated for that reason: it only takes long. */
  isLost?: boolean;
  ask: () => void;
}

/** `true` if the backend refuses the question itself. After an error of the server, another attempt may succeed. */
const isRefusal = (failure: unknown) => failure instanceof ApiError && failure.code > 0 && Number(failure.status) < 500;

const isInUse = () =>
  AppService.currentAppState !== AppStateStatus.Inactive &&
  AuthenticationService.getLockStatus() === LockStatus.UNLOCKED;

export class Presence extends EventEmitter<{ back: [] }> {
  /** The number of requests that have a connection or wait for one. */
  private requests = 0;
  /** The questions whose answer hasn't begun. The one that was asked longest ago comes first. */
  private readonly open = new Set<Question>();
  /** When the backend has last answered, or a question was repeated. */
  private movedAt = 0;
  /** The milliseconds that answers have taken lately. Half of it is the last one. */
  private pace = 0;
  private repetition?: ReturnType<typeof setTimeout>;
  /** What people had to go on without: the latest question of each kind. */
  private readonly missed = new Map<string, Send>();
  private pause?: ReturnType<typeof setTimeout>;
  /**
   * The number of pauses so far. They go on growing if the backend is in trouble again soon after its return. A new row
   * begins with 1, and so with two seconds, because after one second callers may ask again themselves.
   */
  private pauses = 0;
  /** When each kind of question was last answered again. */
  private readonly backAt = new Map<string, number>();

  /** Sends a request once. */
  async send(send: Send, end: AbortSignal, question?: Question): Promise<BackendReply> {
    const since = Date.now();
    this.requests += 1;
    try {
      const response = await send(end);
      if (response.ok) this.hear(since, question);
      return await readReply(response);
    } finally {
      this.requests -= 1;
    }
  }

  /** Sends a question, which changes nothing, until it is answered. `kind` is the same text for similar questions. */
  ask(kind: string, send: Send, end: AbortSignal): Promise<BackendReply> {
    const answer = new Promise<BackendReply>((resolve, reject) => {
      const ask = async () => {
        const attempt = new AbortController();
        question.attempts.push(attempt);
        question.since = Date.now();
        this.open.delete(question);
        this.open.add(question);
        this.watch();
        try {
          resolve(await this.send(send, AbortSignal.any([end, attempt.signal]), question));
        } catch (failure) {
          question.attempts = question.attempts.filter((other) => other !== attempt);
          if (question.attempts.length > 0 && !isRefusal(failure)) return;
          reject(failure);
        }
        this.open.delete(question);
        this.watch();
      };
      const question: Question = { since: 0, attempts: [], ask };
      void ask();
    });
    answer.catch((failure) => isRefusal(failure) || this.miss(kind, send));
    return answer;
  }

  /** Call it when the backend begins to answer what was asked at this moment. */
  private hear(moment: number, answered?: Question): void {
    if (answered) this.open.delete(answered);
    for (const question of this.open) if (question.since < moment) question.isLost ??= true;
    this.movedAt = Date.now();
    const time = this.movedAt - moment;
    if (isRecent(time, SLEEP)) this.pace = (this.pace + time) / 2;
    this.watch();
  }

  /** Waits until a question must be repeated: a lost one, or the oldest if the backend stays silent. */
  private watch(): void {
    clearTimeout(this.repetition);
    const questions = [...this.open];
    const next = questions.find(({ isLost }) => isLost) ?? questions[0];
    if (!next) return;
    const start = next.isLost ? next.since : Math.max(next.since, this.movedAt);
    const patience = Math.min(Math.max(2 * this.pace, SHORTEST), LONGEST);
    // People may have set the clock back.
    const rest = Math.min(start + patience - Date.now(), patience);
    this.repetition = setTimeout(() => this.repeat(next), rest);
  }

  private repeat(question: Question): void {
    this.movedAt = Date.now();
    if (question.isLost) question.isLost = false;
    // A slow backend may still answer the first attempt, unless others wait for its connection.
    const kept = this.requests > MOST_CONNECTIONS ? 0 : 1;
    for (const attempt of question.attempts.splice(kept)) attempt.abort();
    question.ask();
  }

  private miss(kind: string, send: Send): void {
    const wasMissing =
      this.missed.has(kind) || isRecent(Date.now() - (this.backAt.get(kind) ?? 0), LONGEST_PAUSE * 1000);
    if (!wasMissing) {
      this.endPause();
      this.pauses = 1;
    }
    // The next time, it is another one's turn.
    this.missed.delete(kind);
    this.missed.set(kind, send);
    this.pause ??= setTimeout(this.askAgain, growingPause(++this.pauses, LONGEST_PAUSE));
  }

  /** Call it when people come back to the app, or are online again. The first attempt may come too early. */
  askAnew(): Promise<void> {
    this.pauses = 1;
    return this.askAgain();
  }

  /** Asks for something that people lack. */
  readonly askAgain = async (): Promise<void> => {
    this.endPause();
    const [next] = isInUse() ? this.missed : [];
    if (!next) return;
    // The next pause begins at once, because the answer may be lost.
    this.miss(...next);
    const isThere = await this.isAnswered(next[1]);
    // The answer to another attempt may have come first.
    if (!isThere || !this.missed.has(next[0])) return;
    this.endPause();
    for (const kind of this.missed.keys()) this.backAt.set(kind, Date.now());
    this.missed.clear();
    this.emit('back');
  };

  private endPause(): void {
    clearTimeout(this.pause);
    this.pause = undefined;
  }

  private isAnswered(send: Send): Promise<boolean> {
    const end = new AbortController();
    const answer = needed(this.send(send, end.signal));
    return answer.then(() => true, isRefusal).finally(() => end.abort());
  }
}

export const BackendPresence = new Presence();
