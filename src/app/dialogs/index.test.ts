/*
 * Checks which phone dialog the wrappers choose and what they pass to it. Spies that show nothing
 * stand in for the dialogs, so the tests read the arguments and press the buttons themselves.
 */
import { expect, test, vi } from 'vitest';
import { StyleService } from '#/app/theme';
import { dialogs } from '#/platform/dialogs';
import { ActionSheet, Prompt } from '.';

const alert = vi.spyOn(dialogs, 'alert').mockImplementation(() => {});
const prompt = vi.spyOn(dialogs, 'prompt').mockImplementation(() => {});

test.each([[undefined], [{}], [{ type: 'default' as const }], [{ cancelable: false }]])(
  'a dialog with the options %o has no text field',
  (options) => {
    alert.mockClear();
    Prompt('Sure?', '', [{ text: 'Yes' }], options);
    expect(alert).toHaveBeenCalledOnce();
    expect(prompt).not.toHaveBeenCalled();
  },
);

test("a dialog with a text field has up to three buttons, and only the negative one doesn't get the text", () => {
  const pressed = vi.fn();
  const buttons = ['Later', 'No', 'Yes', 'Never'].map((text) => ({
    text,
    onPress: (typed?: string) => pressed(text, typed),
  }));
  Prompt('Name', '', buttons, { type: 'plain-text' });
  // Presses whatever buttons were passed on. Four go in and `slice(0, 3)` drops "Never". The
  // negative button is at index 3 - 2 = 1, so "No" is called without the typed text.
  for (const { onPress } of prompt.mock.lastCall?.[0].buttons ?? []) onPress?.('savings');
  expect(pressed.mock.calls).toEqual([
    ['Later', 'savings'],
    ['No', undefined],
    ['Yes', 'savings'],
  ]);
});

test('a dialog follows the theme unless the caller sets a colour', () => {
  const show = vi.spyOn(dialogs, 'actionSheet').mockImplementation(() => {});
  StyleService.setTheme('dark');
  ActionSheet({ options: [] }, () => {});
  ActionSheet({ options: [] }, () => {}, 'light');
  // A style within the options wins over the third argument, so this one is dark.
  ActionSheet({ options: [], userInterfaceStyle: 'dark' }, () => {}, 'light');
  expect(show.mock.calls.map(([{ dark }]) => dark)).toEqual([true, false, true]);
});
