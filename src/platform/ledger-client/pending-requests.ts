/**
 * The requests that wait for an answer. They are sent again on a new connection, because every request may be repeated.
 */
export type Message = Record<string, unknown>;

/** The seconds after which a request counts as lost, if the node has sent other messages all the time. */
const LOST_SECONDS = 8;

export interface SendOptions {
  timeoutSeconds?: number;
  /** Returns `true` as long as nobody waits for the answer. Other requests then come first. */
  canWait?: () => boolean;
  /**
   * Returns `true` if the request may be sent a second time when the node has lost it. The first answer to either
   * counts.
   */
  mayRepeat?: () => boolean;
}

interface Pending extends Required<Omit<SendOptions, 'timeoutSeconds'>> {
  readonly request: Message;
  /** `true` if it was sent on the present connection. */
  isSent: boolean;
  /** The seconds since then in which the node has sent something else. */
  silence: number;
  resolve(reply: Message): void;
  reject(reason: Error): void;
  timer: ReturnType<typeof setTimeout>;
}

export class PendingRequests {
  private readonly list = new Set<Pending>();

  add(
    request: Message,
    { timeoutSeconds = 40, canWait = () => false, mayRepeat = () => false }: SendOptions,
  ): Promise<Message> {
    return new Promise((resolve, reject) => {
      const timer = setTimeout(() => {
        this.list.delete(pending);
        reject(new Error(`The node didn't answer "${request.command}" in time.`));
      }, timeoutSeconds * 1000);
      const pending: Pending = { request, canWait, mayRepeat, isSent: false, silence: 0, resolve, reject, timer };
      this.list.add(pending);
    });
  }

  /** Returns the request to send next. First come those about transactions, then those that people wait for. */
  next(): Pending | undefined {
    const unsent = [...this.list].filter(({ isSent }) => !isSent);
    return unsent.find(isUrgent) ?? unsent.find(({ canWait }) => !canWait()) ?? unsent[0];
  }

  /** Marks all requests as unsent, because the connection is new. */
  forgetSending(): void {
    for (const pending of this.list) Object.assign(pending, { isSent: false, silence: 0 });
  }

  /** Call it for each second in which the node sends messages. Marks the requests as unsent that it has lost. */
  countSecond(): void {
    for (const pending of this.list) {
      if (!pending.isSent) continue;
      pending.silence += 1;
      if (pending.silence === LOST_SECONDS && pending.mayRepeat()) pending.isSent = false;
    }
  }

  /** Returns `true` if people wait for an answer. */
  isAwaited(): boolean {
    return [...this.list].some(({ canWait }) => !canWait());
  }

  /** Returns `true` if the node hasn't answered a request yet. */
  isAnswerDue(): boolean {
    return [...this.list].some(({ isSent }) => isSent);
  }

  settle(id: unknown, reply: Message): void {
    const pending = [...this.list].find(({ request }) => request.id === id);
    if (!pending) return;
    clearTimeout(pending.timer);
    this.list.delete(pending);
    pending.resolve(flat(reply, pending.request));
  }

  rejectAll(reason: Error): void {
    for (const { timer, reject } of this.list) {
      clearTimeout(timer);
      reject(reason);
    }
    this.list.clear();
  }
}

/**
 * Commands that check a node, submit a transaction, or look for its result. They are never delayed: a signature
 * expires, and people who don't see a result may pay twice. There are only a few of them.
 */
const urgent = new Set<unknown>(['ping', 'submit', 'tx']);

export const isUrgent = ({ request }: Pick<Pending, 'request'>): boolean => urgent.has(request.command);

/**
 * Returns the content of an answer without its envelope. Errors are returned, too, and the caller decides what they
 * mean.
 */
function flat(reply: Message, { id, command }: Message): Message {
  const { status, type, warnings, result, ...rest } = reply;
  if (status === 'error') return { ...rest, id };
  // Invalid content is dropped. Spreading a text would add one member for each letter.
  const members = typeof result === 'object' ? result : {};
  return { ...members, ...(command === 'path_find' && { result }), id };
}
