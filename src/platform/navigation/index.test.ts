/*
 * Checks the shell through its public commands, by the events that it sends and by the layer that
 * is on top. Each test starts on the `home` tab, because the hook before it sets a new root. The
 * listeners below stay registered for the whole run and write into one shared list, so a test
 * empties that list before the step that it measures. Many changes are queued, so the tests await
 * a command, even one for an unknown id, before they look at the result.
 */
import { beforeEach, expect, test } from 'vitest';
import { BackHandler, onBackKey } from '#/platform/back-key';
import { dialogs } from '#/platform/dialogs';
import { pressBackKey } from './back';
import { Navigation } from './index';
import { state, topmost } from './state';
import type { Options } from './types';

/** Everything that the shell has told its listeners, in order. */
let told: string[] = [];

/**
 * The listeners read the variable `told` at the time of each event. Assigning a new array to it is
 * therefore enough to start afresh, without registering them again.
 */
const events = Navigation.events();
events.registerCommandListener((name) => told.push(`command ${name}`));
events.registerComponentWillAppearListener(({ componentId }) => told.push(`will appear ${componentId}`));
events.registerComponentDidAppearListener(({ componentId }) => told.push(`appeared ${componentId}`));
events.registerComponentDidDisappearListener(({ componentId }) => told.push(`disappeared ${componentId}`));
events.registerModalDismissedListener(({ componentId }) => told.push(`dismissed ${componentId}`));

// The outer function supplies the component, and the inner one is the component itself, which
// draws nothing.
Navigation.registerComponent('Page', () => () => null);

const component = (id: string, options?: Options) => ({ component: { name: 'Page', id, options } });
/**
 * The stack and its screen have different ids, `home stack` and `home`. Changing the tab needs the
 * id of the stack, while a push or a pop here names a screen.
 */
const stack = (id: string) => ({ stack: { id: `${id} stack`, children: [component(id)] } });
const tabs = { root: { bottomTabs: { id: 'root', children: [stack('home'), stack('events')] } } };
/**
 * The stack and its first screen share one id, so `review` serves both to dismiss the modal and to
 * recognise its events.
 */
const showModal = (id: string, options?: Options) =>
  Navigation.showModal({ stack: { id, children: [component(id, options)] } });
const showLock = () => Navigation.showOverlay(component('lock', { overlay: { layer: 'lock' } }));
/**
 * Gives the id of a screen, but the kind of any other layer, so an open dialog yields `dialog`.
 */
const topId = () => {
  const top = topmost();
  return top?.kind === 'screen' ? top.id : top?.kind;
};

// A new root closes modals but leaves overlays and the lock, so these two are emptied by hand,
// which sends no events. The list is emptied last, or the events of `setRoot` would count for the
// test.
beforeEach(async () => {
  state.overlays = [];
  state.lock = [];
  await Navigation.setRoot(tabs);
  told = [];
});

test.each([
  {
    name: 'a push',
    run: () => Navigation.push('home', component('details')),
    expected: ['command push', 'will appear details', 'disappeared home', 'appeared details'],
  },
  {
    name: 'a pop',
    before: () => Navigation.push('home', component('details')),
    run: () => Navigation.pop('details'),
    expected: ['command pop', 'will appear home', 'disappeared details', 'appeared home'],
  },
  {
    name: 'a modal',
    run: () => showModal('review'),
    expected: ['command showModal', 'will appear review', 'disappeared home', 'appeared review'],
  },
  {
    name: 'a modal that leaves the screen below visible',
    run: () => showModal('review', { modalPresentationStyle: 'overFullScreen' }),
    expected: ['command showModal', 'will appear review', 'appeared review'],
  },
  {
    name: 'the end of a modal',
    before: () => showModal('review'),
    // Unlike a pop, the end of a modal sends no `will appear` for the screen that comes back.
    run: () => Navigation.dismissModal('review'),
    expected: ['command dismissModal', 'disappeared review', 'dismissed review', 'appeared home'],
  },
  {
    name: 'an overlay',
    run: () => Navigation.showOverlay(component('sheet')),
    expected: ['command showOverlay', 'will appear sheet', 'appeared sheet'],
  },
  {
    name: 'a new root, above which an overlay stays',
    // `home` disappeared when the modal covered it, so the new root reports only the modal as
    // gone. The sheet stays and sends nothing.
    before: async () => {
      await showModal('review');
      await Navigation.showOverlay(component('sheet'));
    },
    run: () => Navigation.setRoot({ root: stack('welcome') }),
    expected: ['command setRoot', 'disappeared review', 'dismissed review', 'will appear welcome', 'appeared welcome'],
  },
  {
    name: 'a change to another tab',
    run: async () => {
      // `mergeOptions` returns no promise and sends no command event. `command pop` comes first in
      // the list because a command is told when it is called, before the queued change of tab
      // takes place.
      Navigation.mergeOptions('root', { bottomTabs: { currentTabId: 'events stack' } });
      // Commands run in order, so this one ends after the tab has changed.
      await Navigation.pop('nobody');
    },
    expected: ['command pop', 'disappeared home', 'will appear events', 'appeared events'],
  },
  {
    name: 'a push below a modal',
    before: () => showModal('review'),
    run: async () => {
      // The pushed screen is covered, so it sends nothing until the modal has gone. Then `details`
      // appears, not `home`.
      await Navigation.push('home', component('details'));
      await Navigation.dismissModal('review');
    },
    expected: ['command push', 'command dismissModal', 'disappeared review', 'dismissed review', 'appeared details'],
  },
])('sends the events of $name in the right order', async ({ before, run, expected }) => {
  await before?.();
  told = [];
  await run();
  expect(told).toEqual(expected);
});

test('an overlay can be closed and shown again in the same moment', async () => {
  await Navigation.showOverlay(component('sheet'));
  told = [];
  // Not awaited, so that the next line can show that the command is told before the call returns,
  // and the disappearance only later. The second sheet is a new layer with the same id, and layers
  // are compared as objects, so removing the old one doesn't take the new one away. The events of
  // the two may mix, hence the sorting after the two commands.
  const gone = Navigation.dismissOverlay('sheet');
  expect(told).toEqual(['command dismissOverlay']);
  await Promise.all([gone, Navigation.showOverlay(component('sheet'))]);
  expect(topId()).toBe('sheet');
  expect(told.slice(2).sort()).toEqual(['appeared sheet', 'disappeared sheet', 'will appear sheet']);

  told = [];
  // The overlay is dismissed before its first drawing has ended. `show` then finds that it is no
  // longer shown and tells of no appearance, and no disappearance may follow either.
  await Promise.all([Navigation.showOverlay(component('short')), Navigation.dismissOverlay('short')]);
  expect(told).toEqual(['command showOverlay', 'command dismissOverlay']);
});

test('commands for unknown ids resolve at once, and unknown screen names are refused', async () => {
  await Promise.all([
    Navigation.push('nobody', component('details')),
    Navigation.pop('nobody'),
    Navigation.pop('home'),
    Navigation.dismissModal('home'),
    Navigation.dismissOverlay('nobody'),
  ]);
  expect(topId()).toBe('home');
  const unknown = { component: { name: 'Nothing' } };
  // The refusal has to come as a rejected promise. An error thrown by the call itself would fail
  // the test here.
  await expect(Navigation.showOverlay(unknown)).rejects.toThrow('There is no screen with the name "Nothing".');
});

test('nothing can appear above the lock, and the back key reaches nothing below it', async () => {
  const asked: string[] = [];
  const handler = BackHandler.addEventListener('hardwareBackPress', () => {
    asked.push('below');
    return true;
  });
  await Navigation.showOverlay(component('sheet'));
  await showLock();
  // This overlay, the alert and the modal are all really opened, but they go into the layers below
  // the lock, so the top stays the same.
  await Navigation.showOverlay(component('late'));
  dialogs.alert({ title: 'Late' });
  await showModal('review');
  expect(Navigation.isLocked()).toBe(true);
  expect(topId()).toBe('lock');

  pressBackKey();
  await Navigation.dismissOverlay('late');
  await Navigation.dismissOverlay('sheet');
  expect([topId(), asked]).toEqual(['lock', []]);

  // With the layer `lock`, the dialog joins the lock's own list and lies above it. The back key
  // closes it, and it no longer counts as the top at once, although it still fades out.
  dialogs.alert({ title: 'Wrong passcode', layer: 'lock' });
  expect(topId()).toBe('dialog');
  pressBackKey();
  expect(topId()).toBe('lock');

  await Navigation.dismissOverlay('lock');
  // The first alert is still open, which shows that the press during the lock didn't reach it.
  expect([Navigation.isLocked(), topId()]).toEqual([false, 'dialog']);
  handler.remove();
});

test('the back key first closes a dialog, then asks the newest handler, then goes one step back', async () => {
  const pressed: string[] = [];
  // A handler that returns `true` ends the press. With `false`, the next older one is asked.
  const answer = (name: string, result: boolean) => () => {
    pressed.push(name);
    return result;
  };
  const handlers = [
    BackHandler.addEventListener('hardwareBackPress', answer('oldest', false)),
    onBackKey('home', answer('home', true)),
    onBackKey('review', answer('review', false)),
  ];
  const press = async () => {
    // A press returns nothing to wait for, so the pop of an unknown id waits for the step back.
    // `splice(0)` returns the names and empties the list for the next press.
    pressBackKey();
    await Navigation.pop('nobody');
    return pressed.splice(0);
  };
  await Navigation.push('home', component('details'));
  await showModal('review');
  dialogs.alert({ buttons: [{ text: 'Stay', style: 'cancel', onPress: answer('stay', true) }, { text: 'Leave' }] });

  // The first press chooses the cancel button and asks no handler. On the second, `review` and
  // `oldest` both decline, so the modal closes. On the third, the handler of `home` is passed over
  // because `details` is in front. On the fourth it returns `true`, so `oldest` isn't asked and
  // `home` stays.
  expect([await press(), topId()]).toEqual([['stay'], 'review']);
  expect([await press(), topId()]).toEqual([['review', 'oldest'], 'details']);
  expect([await press(), topId()]).toEqual([['oldest'], 'home']);
  expect([await press(), topId()]).toEqual([['home'], 'home']);
  for (const handler of handlers) handler.remove();
});

test.each<[string, boolean, () => unknown]>([
  ['another screen', true, () => Navigation.push('details', component('more'))],
  ['a modal', true, () => showModal('review')],
  ['an overlay', true, () => Navigation.showOverlay(component('sheet'))],
  ['the lock', true, showLock],
  ['another tab', true, () => Navigation.mergeOptions('root', { bottomTabs: { currentTabId: 'events stack' } })],
  ['going back', true, () => Navigation.pop('details')],
  ['a dialog', false, () => dialogs.alert({ title: 'Question' })],
  ['a notice', false, () => Navigation.showOverlay(component('notice', { overlay: { isNotice: true } }))],
  ['closing an overlay that was there from the start', false, () => Navigation.dismissOverlay('alert')],
])('%s ends everything that people have begun on a screen: %s', async (_, ends, change) => {
  await Navigation.push('home', component('details'));
  await Navigation.showOverlay(component('alert'));
  // Taken after the overlay `alert` has appeared, since a new overlay would end the stay. Dialogs,
  // notices and the closing of that overlay leave the signal alone.
  const stay = Navigation.untilLeft('details');
  await change();
  // Commands run in order, so this one ends after the change.
  await Navigation.pop('nobody');
  expect(stay.aborted).toBe(ends);
});

test('ends everything that was begun on an overlay that is closing, or on a screen that is not there', async () => {
  await Navigation.showOverlay(component('sheet'));
  // `home` goes on, although the sheet covers it, because the sheet was there first. The signal
  // for `nobody` is aborted without any call of `endStay`.
  const stays = ['home', 'sheet', 'nobody'].map(Navigation.untilLeft);
  Navigation.endStay('sheet');
  expect(stays.map(({ aborted }) => aborted)).toEqual([false, true, true]);
});

test('merged options win over those of the call, which win over those of the class', async () => {
  const Titled = Object.assign(() => null, { options: () => ({ bottomTab: { text: 'class', badge: 'class' } }) });
  Navigation.registerComponent('Titled', () => Titled);
  await Navigation.showOverlay({ component: { name: 'Titled', id: 'x', options: { bottomTab: { text: 'call' } } } });
  // Records are merged key by key, and `undefined` doesn't overwrite. So `badge` keeps `class`,
  // `text` keeps `call`, and `testID` is added.
  Navigation.mergeOptions('x', { bottomTab: { testID: 'merged', badge: undefined } });
  Navigation.updateProps('x', { timestamp: 1 });
  expect(topmost()).toMatchObject({
    options: { bottomTab: { text: 'call', badge: 'class', testID: 'merged' } },
    props: { componentId: 'x', timestamp: 1 },
  });
});
