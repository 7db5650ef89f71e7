/**
 * What the user does on one screen, such as preparing a payment. The session ends when the screen closes or the app
 * changes its network. Then its open questions disappear, and late answers don't count.
 */
import { ask, confirm, type Question } from '#/app/dialogs/questions';
import type { ScreenId, ShowArguments } from '#/app/navigation/screens';
import { NetworkService } from '#/ledger/network/network-service';
import { Observed } from '#/screens/components/observed';
import { Standstill } from '#/screens/components/standstill';

export abstract class Session extends Observed {
  /** The network for which people fill in the form. */
  readonly network = NetworkService.getNetwork();
  readonly standstill = new Standstill(() => this.changed());
  private readonly ending = new AbortController();

  /**
   * Changes what people have filled in. Every change has to use this function, because nothing may change while the
   * form is being signed.
   */
  protected edit(change: () => void): void {
    if (this.standstill.isOn) return;
    change();
    this.changed();
  }

  get isOver(): boolean {
    return this.ending.signal.aborted || !this.network.id.equals(NetworkService.getNetwork().id);
  }

  close(): void {
    this.ending.abort();
  }

  /** Returns `false` when the session ends before the answer. */
  confirm(question: Question): Promise<boolean> {
    return confirm({ ...question, until: this.ending.signal });
  }

  /** Asks a question in an overlay. After the session has ended, there is no answer. */
  async ask<Id extends ScreenId, Answer>(
    id: Id,
    propsFor: (answer: (value: Answer) => void) => ShowArguments<Id>[0],
  ): Promise<Answer | undefined> {
    if (this.isOver) return undefined;
    const answer = await ask(id, propsFor, this.ending.signal);
    return this.isOver ? undefined : answer;
  }
}
