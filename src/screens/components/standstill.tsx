/**
 * From the slide to the end of the run, a form is as still as the copy that gets signed.
 *
 * ```tsx
 * readonly standstill = new Standstill(() => this.changed()); // of a session, whose setters do nothing while it `isOn`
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

  /** Begins once what leaving a field asks has been answered. One at a time: a second one gives nothing. */
  async during<Result>(work: () => Promise<Result>): Promise<Result | undefined> {
    if (this.isOn) return undefined;
    // First: a field may take over a last word as it is left.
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

  /** Takes what people are asked when they leave a field. */
  settle(question: Promise<unknown>): void {
    this.questions.add(question);
    void question.finally(() => this.questions.delete(question));
  }

  /** An answer that comes late must not change what was accepted: here it waits until it may. */
  whenOver(): Promise<void> {
    return new Promise((resolve) => {
      if (this.isOn) this.waiting.push(resolve);
      else resolve();
    });
  }
}

/** Controls whose answers come late find it here. Outside of such a form nothing holds them up. */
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
