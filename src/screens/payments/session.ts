/**
 * What the user does on one screen, such as a payment in the making. It is over when the screen goes, or before that when
 * the app leaves the network: what it still asks is withdrawn, and no answer counts any more.
 */
import { confirm, type Question } from '#/app/dialogs/questions';
import { Navigator } from '#/app/navigation/navigator';
import type { ScreenId, ShowArguments } from '#/app/navigation/screens';
import { Observed } from '#/screens/components/observed';
import { Standstill } from '#/screens/components/standstill';

export abstract class Session extends Observed {
  readonly standstill = new Standstill(() => this.changed());
  private readonly ending = new AbortController();
  /** Overlays that have no answer yet. */
  private readonly questions = new Set<ScreenId>();

  /** The one way to change what people fill in: nothing of it changes while it is on its way to be signed. */
  protected edit(change: () => void): void {
    if (this.standstill.isOn) return;
    change();
    this.changed();
  }

  get isOver(): boolean {
    return this.ending.signal.aborted;
  }

  close(): void {
    this.ending.abort();
    for (const id of this.questions) void Navigator.dismissOverlay(id);
    this.questions.clear();
  }

  /** Answers no when the session ends. */
  confirm(question: Question): Promise<boolean> {
    return confirm({ ...question, until: this.ending.signal });
  }

  /** Asks in an overlay, whose props say what answers. Nothing goes on without an answer, or after the session. */
  ask<Id extends ScreenId, Answer>(
    id: Id,
    propsFor: (answer: (value: Answer) => void) => ShowArguments<Id>[0],
  ): Promise<Answer> {
    return new Promise((resolve) => {
      if (this.isOver) return;
      const answer = (value: Answer) => {
        this.questions.delete(id);
        if (!this.isOver) resolve(value);
      };
      this.questions.add(id);
      void Navigator.showOverlay(id, ...([propsFor(answer)] as unknown as ShowArguments<Id>));
    });
  }
}
