import { expect, test } from 'vitest';
import { isOwnNode } from './endpoints';

test.each([
  ['ws://127.0.0.1:8082/mainnet/1', true],
  ['wss://nodes.kelvo.example/cluster', true],
  ['ws://nodes.kelvo.example/cluster', false],
  ['wss://public.example', false],
  ['wss://public.example/127.0.0.1:8082', false],
  ['wss://notkelvo.example', false],
  ['nonsense', false],
])("whether %s is a node of the app's maker: %s", (address, expected) => expect(isOwnNode(address)).toBe(expected));
