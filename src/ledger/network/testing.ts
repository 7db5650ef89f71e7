/**
 * For tests: connects the app to its first network, with simulated nodes.
 */
import { vi } from 'vitest';
import { NavigationService, RootType } from '#/app/navigation/navigation-service';
import { type Answers, fakeNodes, idleNode } from '#/platform/ledger-client/testing';
import type { Network } from '#/storage/models/network';
import { CoreRepository, NetworkRepository } from '#/storage/repositories';
import { openTestStorage } from '#/storage/testing';
import { endpointsOf } from './endpoints';
import { NetworkService } from './network-service';

export const networkOf = (key: string) => NetworkRepository.findOne({ key }) as Network;

const addressOf = (network: Network) => endpointsOf(network)[0] as string;

/**
 * The test controls the clock from here on. The default node of each network answers, and that of the main network also
 * gives these answers.
 */
export async function connectApp(answers: Answers = {}) {
  NetworkService.reinstate();
  NetworkService.removeAllListeners();
  NavigationService.removeAllListeners();
  await openTestStorage();
  vi.useFakeTimers();
  const stored = JSON.stringify(networkOf('MAINNET'));

  const nodes: Record<string, Answers | undefined> = {};
  for (const network of NetworkRepository.findAll()) nodes[addressOf(network)] = idleNode;
  nodes[addressOf(networkOf('MAINNET'))] = { ...idleNode, ...answers };
  const { FakeSocket, sockets } = fakeNodes(nodes);
  vi.stubGlobal('WebSocket', FakeSocket);

  await NetworkService.initialize(CoreRepository.getSettings());
  NavigationService.emit('setRoot', RootType.DefaultRoot);
  await vi.advanceTimersByTimeAsync(100);
  return { nodes, sockets, stored };
}
