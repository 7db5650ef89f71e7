/**
 * For requests whose answers aren't essential: they fail as soon as no node can be reached, instead of waiting for one.
 */
import { NetworkService, NetworkStateStatus } from './network-service';

export async function ifReachable<Answer>(lookUp: () => Promise<Answer>): Promise<Answer> {
  let stop = () => {};
  const loss = new Promise<never>((_, reject) => {
    const look = (status: NetworkStateStatus) => {
      if (status === NetworkStateStatus.Disconnected) reject(new Error('No node can be reached.'));
    };
    stop = () => void NetworkService.off('stateChange', look);
    NetworkService.on('stateChange', look);
    look(NetworkService.status);
  });
  return Promise.race([loss, lookUp()]).finally(stop);
}
