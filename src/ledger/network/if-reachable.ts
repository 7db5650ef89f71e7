/**
 * For requests whose answers aren't essential: they fail as soon as no node can be reached, instead of waiting for one,
 * and also if a node takes longer than the given seconds.
 */
import { within } from '#/base/within';
import { NetworkStateStatus } from './network-connection';
import { NetworkService } from './network-service';

export async function ifReachable<Answer>(lookUp: () => Promise<Answer>, seconds = 5): Promise<Answer> {
  let stop = () => {};
  const loss = new Promise<never>((_, reject) => {
    const look = (status: NetworkStateStatus) => {
      if (status === NetworkStateStatus.Disconnected) reject(new Error('No node can be reached.'));
    };
    stop = () => void NetworkService.off('stateChange', look);
    NetworkService.on('stateChange', look);
    look(NetworkService.status);
  });
  return within(seconds, Promise.race([loss, lookUp()]), 'No answer in time').finally(stop);
}
