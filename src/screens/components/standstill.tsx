/**
 * Keeps a form unchanged from the slide to the end of the run, so that people see exactly what is signed.
 *
 * ```tsx
 * readonly standstill = new Standstill(() => this.changed()); // the session's setters do nothing while it `isOn`
 * await this.standstill.during(() => run.start());
 *
 * <StillForm standstill={session.standstill}>everything that can be changed</StillForm>
 * ```
 */
import { createContext, type ReactNode, useContext } from 'react';
import { Keyboard, type StyleProp, type ViewStyle } from 'react-native';
import { InertView } from '#/platform/inert-view';

export class Standstill {
  isOn = false;
  private waiting: (() => void)[] = [];
  private readonly questions = new Set<Promise<unknown>>();

  constructor(private readonly onChange = () => {}) {}

  /**
   * Runs `work` while the form can't change. Questions that fields have asked are answered first. Resolves to
   * `undefined` if other work is going on.
   */
  async during<Result>(work: () => Promise<Result>): Promise<Result | undefined> {
    if (this.isOn) return undefined;
    // This must come first, because a field may still change its value when it loses the focus.
    Keyboard.dismiss();
    this.isOn = true;
    this.onChange();
    try {
      await Promise.allSettled(this.questions);
      return await work();
    } finally {
      this.isOn = false;
      for (const proceed of this.waiting.splice(0)) proceed();
      this.onChange();
    }
  }

  /** Fields pass in the questions that they ask when people leave them. */
  settle(question: Promise<unknown>): void {
    this.questions.add(question);
    void question.finally(() => this.questions.delete(question));
  }

  /**
   * Resolves when the form may change again. Late answers wait for this, because they must not change what the user has
   * accepted.
   */
  whenOver(): Promise<void> {
    return new Promise((resolve) => {
      if (this.isOn) this.waiting.push(resolve);
      else resolve();
    });
  }
}

/** Controls that get late answers find the state of their form here. Outside of such a form, they never wait. */
export const StandstillContext = createContext(new Standstill());

export const useStandstill = (): Standstill => useContext(StandstillContext);

interface StillFormProps {
  standstill: Standstill;
  style?: StyleProp<ViewStyle>;
  children: ReactNode;
}

export function StillForm({ standstill, style, children }: StillFormProps) {
  return (
    <StandstillContext value={standstill}>
      <InertView isInert={standstill.isOn} style={style}>
        {children}
      </InertView>
    </StandstillContext>
  );
}
