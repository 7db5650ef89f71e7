/**
 * Requests that wait for their answer, also over a lost connection: whatever is asked of a node may be asked twice.
 */
export type Message = Record<string, unknown>;

interface Pending {
  readonly request: Message;
  readonly canWait: () => boolean;
  /** On the present connection. */
  isSent: boolean;
  resolve(reply: Message): void;
  reject(reason: Error): void;
  timer: ReturnType<typeof setTimeout>;
}

export class PendingRequests {
  private readonly list = new Set<Pending>();

  add(request: Message, timeoutSeconds: number, canWait: () => boolean): Promise<Message> {
    return new Promise((resolve, reject) => {
      const timer = setTimeout(() => {
        this.list.delete(pending);
        reject(new Error(`The node didn't answer "${request.command}" in time.`));
      }, timeoutSeconds * 1000);
      const pending: Pending = { request, canWait, isSent: false, resolve, reject, timer };
      this.list.add(pending);
    });
  }

  /** What is to be sent next: what people wait for goes first, and before all else what becomes of a transaction. */
  next(): Pending | undefined {
    const unsent = [...this.list].filter(({ isSent }) => !isSent);
    return unsent.find(isUrgent) ?? unsent.find(({ canWait }) => !canWait()) ?? unsent[0];
  }

  /** A new connection knows nothing of them. */
  forgetSending(): void {
    for (const pending of this.list) pending.isSent = false;
  }

  /** The node owes an answer. */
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
 * Commands that find a node, bring a transaction there, and tell what became of it. A signature expires, and whoever hears
 * nothing of it may pay twice. They are few.
 */
const urgent = new Set<unknown>(['ping', 'submit', 'tx']);

export const isUrgent = ({ request }: Pick<Pending, 'request'>): boolean => urgent.has(request.command);

/** The answer without its envelope. Errors are answers too: what they mean is for the caller to say. */
function flat(reply: Message, { id, command }: Message): Message {
  const { status, type, warnings, result, ...rest } = reply;
  if (status === 'error') return { ...rest, id };
  // Nonsense has no members: spread, a text would have one for each letter.
  const members = typeof result === 'object' ? result : {};
  return { ...members, ...(command === 'path_find' && { result }), id };
}
