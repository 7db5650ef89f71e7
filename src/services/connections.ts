/**
 * Shares the connections to the backend. Browsers keep only six to one server, and questions that the backend has lost
 * would block them all, although it works again. So while others wait and no answer comes, the oldest question gives its
 * connection away, and is asked again after them. It is also asked again if the backend has answered a later one.
 * Callers needn't tell that they have given up, and a late answer still counts.
 */
import { ApiError } from './api-error';

/** The sixth connection belongs to the stream of push messages. */
const MOST = 5;
/** In milliseconds. After this time without an answer, people go on without those that only help. */
const PATIENCE = 5000;

type Send<Answer> = (end: AbortSignal) => Promise<Answer>;

interface Question {
  readonly since: number;
  readonly end: AbortController;
  /** In milliseconds. */
  readonly patience: number;
  /** Asks the same again. The first answer or refusal counts. `undefined` while it does. */
  repeat?: (patience: number) => void;
}

/** `true` if the backend refuses the question itself. After an error of the server, another attempt may succeed. */
const isFinal = (failure: unknown) => failure instanceof ApiError && failure.code > 0 && Number(failure.status) < 500;

export class Connections {
  /** The number of requests that have a connection or wait for one. */
  private requests = 0;
  /** The oldest one comes first. */
  private readonly questions = new Set<Question>();
  /** When the newest of the answered questions was asked. */
  private answeredUntil = 0;
  /** When the backend has last answered, or a connection was given away. */
  private movedAt = 0;
  private timer?: ReturnType<typeof setTimeout>;

  /** Sends a request. If it is a question, which changes nothing, it may be sent several times. */
  async use<Answer>(send: Send<Answer>, end: AbortSignal, isQuestion: boolean): Promise<Answer> {
    if (!isQuestion) return this.count(send(end));
    const answered = new AbortController();
    return this.ask(send, AbortSignal.any([end, answered.signal])).finally(() => answered.abort());
  }

  private async count<Answer>(answer: Promise<Answer>): Promise<Answer> {
    this.requests += 1;
    this.makeRoom();
    try {
      return await answer;
    } finally {
      this.requests -= 1;
      this.movedAt = Date.now();
      this.makeRoom();
    }
  }

  private ask<Answer>(send: Send<Answer>, end: AbortSignal, patience = PATIENCE): Promise<Answer> {
    return new Promise((resolve, reject) => {
      /** The number of attempts that may still succeed. */
      let open = 1;
      const fail = (failure: unknown) => {
        open -= 1;
        if (open === 0 || isFinal(failure)) reject(failure);
      };
      const question: Question = { since: Date.now(), end: new AbortController(), patience };
      const repeat = (next: number) => {
        question.repeat = undefined;
        open += 1;
        this.ask(send, end, next).then(resolve, (failure) => {
          // The first attempt may be lost for good.
          question.repeat = repeat;
          fail(failure);
        });
      };
      question.repeat = repeat;
      this.questions.add(question);
      const late = setTimeout(() => this.repeatLost(), patience);
      this.count(send(AbortSignal.any([end, question.end.signal])))
        .finally(() => {
          clearTimeout(late);
          this.questions.delete(question);
        })
        .then((answer) => {
          resolve(answer);
          this.answeredUntil = Math.max(this.answeredUntil, question.since);
          this.repeatLost();
        }, fail);
    });
  }

  private repeatLost(): void {
    for (const { since, patience, repeat } of [...this.questions]) {
      const isLost = since < this.answeredUntil && Date.now() - since >= patience;
      // The backend may only be slow with this question.
      if (isLost) repeat?.(patience * 2);
    }
  }

  /** If a request has to wait, ends the oldest question as soon as nothing has moved for too long. */
  private makeRoom(): void {
    clearTimeout(this.timer);
    const [oldest] = this.questions;
    if (this.requests <= MOST || !oldest) return;
    const rest = Math.max(oldest.since, this.movedAt) + PATIENCE - Date.now();
    this.timer = setTimeout(() => {
      this.movedAt = Date.now();
      oldest.repeat?.(oldest.patience);
      oldest.end.abort();
    }, rest);
  }
}
