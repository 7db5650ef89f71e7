/*
 * Checks what the back key does to alerts, action sheets and text prompts. Each test opens a
 * dialog through `dialogs`, presses the back key, and then compares which button actions ran with
 * whether an overlay is still open. The cases follow the rules of `cancel` in the alert code,
 * where an explicit `cancelable` wins over what the buttons suggest.
 */
import { beforeEach, expect, test } from 'vitest';
import { pressBackKey } from '#/platform/navigation/back';
import { state, topmost } from '#/platform/navigation/state';
import { dialogs } from './index';
import type { AlertContent } from './types';

let answers: string[] = [];

beforeEach(() => {
  // The overlays are shared by all tests, and some cases leave their dialog open on purpose.
  // Without this, it would still be there in the next case.
  state.overlays = [];
  answers = [];
});

const button = (text: string, style?: 'cancel') => ({ text, style, onPress: () => void answers.push(text) });

// Left and Right both have an action and neither cancels, so the dialog stays open. With
// `cancelable: true` it closes, but still without an answer.
test.each<{ name: string; content: AlertContent; answer: string[]; isOpen: boolean }>([
  { name: 'closes a message', content: {}, answer: [], isOpen: false },
  {
    name: 'presses the button that cancels',
    content: { buttons: [button('No', 'cancel'), button('Yes')] },
    answer: ['No'],
    isOpen: false,
  },
  { name: 'presses the only button', content: { buttons: [button('Read')] }, answer: ['Read'], isOpen: false },
  {
    name: 'closes a question that has a button without effect',
    content: { buttons: [{ text: 'No' }, button('Yes')] },
    answer: [],
    isOpen: false,
  },
  {
    name: 'leaves a question that must be answered',
    content: { buttons: [button('Left'), button('Right')] },
    answer: [],
    isOpen: true,
  },
  {
    name: 'closes one that need not be answered',
    content: { buttons: [button('Left'), button('Right')], cancelable: true },
    answer: [],
    isOpen: false,
  },
  {
    name: 'leaves one that only its buttons close',
    content: { buttons: [button('No', 'cancel'), { text: 'Yes' }], cancelable: false },
    answer: [],
    isOpen: true,
  },
])('the back key $name', ({ content, answer, isOpen }) => {
  dialogs.alert(content);
  pressBackKey();
  expect([answers, topmost() !== undefined]).toEqual([answer, isOpen]);
});

test('the back key chooses the Cancel button of an action sheet', () => {
  const chosen: number[] = [];
  dialogs.actionSheet({ options: ['Share', 'Cancel'], cancelButtonIndex: 1 }, (index) => chosen.push(index));
  pressBackKey();
  expect([chosen, topmost()]).toEqual([[1], undefined]);
});

// An explicit `undefined` also gets the default `true` of `showPrompt`.
test.each([
  [undefined, false],
  [false, true],
])('with "cancelable" %s, the back key leaves a question for a text open: %s', (cancelable, isOpen) => {
  dialogs.prompt({ title: 'Label', buttons: [button('Clear'), button('Save')], cancelable });
  pressBackKey();
  expect([answers, topmost() !== undefined]).toEqual([[], isOpen]);
});
