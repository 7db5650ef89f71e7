/**
 * Has screen readers say what the first press of the Tab key in a dialog leads to.
 *
 * While a dialog itself has the focus, in a phone that is drawn in a wide window, Orca believes to be in the page around it.
 * In Firefox it then says nothing of what gets the focus next, and so that gets it twice.
 */

/** Milliseconds. The two must not become one. */
const pause = 250;

/** Called once. */
export function followFirstTab(): void {
  if (!window.frameElement) return;
  document.addEventListener('focusin', ({ target, relatedTarget }) => {
    if (!(target instanceof HTMLElement && relatedTarget instanceof HTMLElement)) return;
    const isFirst = relatedTarget.matches('[role$="dialog"]') && relatedTarget.contains(target);
    if (!isFirst || !target.matches(':focus-visible:read-only')) return;
    target.blur();
    const arrive = () => {
      document.removeEventListener('keydown', arrive, true);
      if (document.hasFocus() && document.activeElement === document.body) target.focus({ preventScroll: true });
    };
    setTimeout(arrive, pause);
    // Whoever is quicker presses the right thing.
    document.addEventListener('keydown', arrive, true);
  });
}
