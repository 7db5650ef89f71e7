/**
 * Shares the connections to the backend. Browsers keep only six to one server, and requests that the backend has lost
 * would block them all, although it works again. So while others wait and no answer comes, the oldest question gives
 * its connection away, and is asked again after them. As soon as the backend answers, it gets all lost questions again.
 * Callers needn't tell that they have given up, and a late answer still counts.
 */

/** The sixth connection belongs to the stream of push messages. */
const MOST = 5;
/** In milliseconds. After this time without an answer, people go on without those that only help. */
const PATIENCE = 5000;
/** If the backend answers a question that was asked so many milliseconds later, it has lost the earlier one. */
const LOST = 8000;

type Send<Answer> = (end: AbortSignal) => Promise<Answer>;

interface Question {
  readonly since: number;
  readonly end: AbortController;
  /** In milliseconds. Grows with each attempt, because the backend may only be slow with this question. */
  readonly patience: number;
}

export class Connections {
  private requests = 0;
  /** The oldest one comes first. */
  private readonly questions = new Set<Question>();
  /** When the backend has last answered, or a connection was given away. */
  private movedAt = 0;
  private timer?: ReturnType<typeof setTimeout>;

  /** Sends a request. If it is a question, which changes nothing, it may be sent several times. */
  async use<Answer>(send: Send<Answer>, end: AbortSignal, isQuestion: boolean): Promise<Answer> {
    this.requests += 1;
    this.makeRoom();
    try {
      return await (isQuestion ? this.ask(send, end) : send(end));
    } finally {
      this.requests -= 1;
      this.movedAt = Date.now();
      this.makeRoom();
    }
  }

  private async ask<Answer>(send: Send<Answer>, end: AbortSignal): Promise<Answer> {
    for (let patience = LOST; ; patience *= 2) {
      const question = { since: Date.now(), end: new AbortController(), patience };
      this.questions.add(question);
      this.makeRoom();
      try {
        const answer = await send(AbortSignal.any([end, question.end.signal]));
        this.findLost(question);
        return answer;
      } catch (failure) {
        if (end.aborted || !question.end.signal.aborted) throw failure;
      } finally {
        this.questions.delete(question);
      }
    }
  }

  private findLost(answered: Question): void {
    for (const { since, end, patience } of this.questions) if (answered.since - since >= patience) end.abort();
  }

  /** If a request has to wait, ends the oldest question as soon as nothing has moved for too long. */
  private makeRoom(): void {
    clearTimeout(this.timer);
    const [oldest] = this.questions;
    if (this.requests <= MOST || !oldest) return;
    const rest = Math.max(oldest.since, this.movedAt) + PATIENCE - Date.now();
    this.timer = setTimeout(() => {
      this.movedAt = Date.now();
      oldest.end.abort();
    }, rest);
  }
}
