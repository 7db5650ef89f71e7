import { expect, test, vi } from 'vitest';
import { StyleService } from '#/app/theme';
import { dialogs } from '#/platform/dialogs';
import { ActionSheet, Prompt } from '.';

const alert = vi.spyOn(dialogs, 'alert').mockImplementation(() => {});
const prompt = vi.spyOn(dialogs, 'prompt').mockImplementation(() => {});

test.each([[undefined], [{}], [{ type: 'default' as const }], [{ cancelable: false }]])(
  'a question with the options %o has no text field',
  (options) => {
    alert.mockClear();
    Prompt('Sure?', '', [{ text: 'Yes' }], options);
    expect(alert).toHaveBeenCalledOnce();
    expect(prompt).not.toHaveBeenCalled();
  },
);

test('a question for a text has three buttons at most, and only the negative one drops the text', () => {
  const pressed = vi.fn();
  const buttons = ['Later', 'No', 'Yes', 'Never'].map((text) => ({
    text,
    onPress: (typed?: string) => pressed(text, typed),
  }));
  Prompt('Name', '', buttons, { type: 'plain-text' });
  for (const { onPress } of prompt.mock.lastCall?.[0].buttons ?? []) onPress?.('savings');
  expect(pressed.mock.calls).toEqual([
    ['Later', 'savings'],
    ['No', undefined],
    ['Yes', 'savings'],
  ]);
});

test('a dialog follows the theme unless its caller knows better', () => {
  const show = vi.spyOn(dialogs, 'actionSheet').mockImplementation(() => {});
  StyleService.setTheme('dark');
  ActionSheet({ options: [] }, () => {});
  ActionSheet({ options: [] }, () => {}, 'light');
  ActionSheet({ options: [], userInterfaceStyle: 'dark' }, () => {}, 'light');
  expect(show.mock.calls.map(([{ dark }]) => dark)).toEqual([true, false, true]);
});
