/*
 * Runs both address checks on near misses as well as matches: a wrong scheme, a host that only
 * ends alike, and a trusted name moved into the path.
 */
import { expect, onTestFinished, test } from 'vitest';
import { isAllowedPicture, isOwnNode } from './endpoints';
import { settings } from './settings';

test.each([
  ['ws://127.0.0.1:8082/mainnet/1', true],
  ['wss://nodes.kelvo.example/cluster', true],
  ['ws://nodes.kelvo.example/cluster', false],
  ['wss://public.example', false],
  ['wss://public.example/127.0.0.1:8082', false],
  ['wss://notkelvo.example', false],
  ['nonsense', false],
])("tells whether %s is a node of the app's maker: %s", (address, expected) =>
  expect(isOwnNode(address)).toBe(expected),
);

test.each([
  ['http://127.0.0.1:8081/avatar/a.png', true],
  ['https://pictures.kelvo.example/a.png', true],
  ['https://friend.example/a.png', true],
  ['https://cdn.friend.example/a.png', true],
  ['http://friend.example/a.png', false],
  ['https://notfriend.example/a.png', false],
  ['https://stranger.example/friend.example/a.png', false],
  ['icon_lock', false],
])('tells whether the picture %s may be loaded: %s', (address, expected) => {
  // `isAllowedPicture` reads this list on each call, so a host added now still counts. The list is
  // shared, so it is popped after each row, even if the expectation fails.
  settings.pictureHosts.push('friend.example');
  onTestFinished(() => void settings.pictureHosts.pop());
  expect(isAllowedPicture(address)).toBe(expected);
});
