/**
 * Opens what belongs to a tapped push message. The message's data comes from outside, so it is checked here.
 */
import { NavigationService } from '#/app/navigation/navigation-service';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { LoggerService } from '#/base/logger';
import { StringTypeCheck } from '#/base/strings';
import { isValidClassicAddress } from '#/ledger/codec/address';
import { openKiplet } from '#/services/kiplets/open-kiplet';
import { isUnderReview } from '#/services/payload/open-review';
import { PayloadOrigin } from '#/services/payload/origins';
import { AccountRepository, NetworkRepository } from '#/storage/repositories';
import { Arrivals } from './arrivals';
import { openReading } from './open-reading';

const logger = LoggerService.createLogger('Push');

/**
 * The category selects one handler, and a message with another category or none does nothing.
 */
export async function openMessage(data: Record<string, unknown>): Promise<void> {
  if (data.category === 'SIGNTX') await handleSignRequest(data);
  if (data.category === 'OPENKIPLET') await handleOpenKiplet(data);
  if (data.category === 'TXPUSH') await handleOpenTx(data);
}

const { makeRoom } = Arrivals;

async function handleSignRequest(data: Record<string, unknown>): Promise<void> {
  const { payload: uuid } = data;
  if (!StringTypeCheck.isValidUUID(uuid)) {
    logger.warn('received invalid sign request notification', data);
    return;
  }
  // Comes before makeRoom, which could close the review that already shows this request.
  if (isUnderReview(uuid)) return;
  // Asked before the request is loaded, so nothing is loaded for a user who wants to stay.
  // openReading asks again through the source, just before it shows the review.
  if (!(await makeRoom(AppScreens.Modal.ReviewTransaction))) return;
  const source = { origin: PayloadOrigin.PUSH_NOTIFICATION, kipletData: {}, makeRoom };
  await openReading({ type: 'VornPayloadReference', uuid }, source);
}

async function handleOpenKiplet(data: Record<string, unknown>): Promise<void> {
  const { kipletIdentifier: identifier, kipletTitle: title } = data;
  // The title is passed on as text, so a message without one is dropped like one with an invalid
  // identifier.
  if (!StringTypeCheck.isValidKipletIdentifier(identifier) || typeof title !== 'string') return;
  if (!(await makeRoom(AppScreens.Modal.KipletBrowser))) return;
  await openKiplet({ identifier, title, origin: PayloadOrigin.PUSH_NOTIFICATION, originData: data });
}

async function handleOpenTx({ tx: hash, account: address, network: key }: Record<string, unknown>): Promise<void> {
  if (!StringTypeCheck.isValidHash(hash) || !isValidClassicAddress(address)) return;
  const account = AccountRepository.findOne({ address });
  const network = typeof key === 'string' ? NetworkRepository.findOne({ key }) : undefined;
  // A message may leave out the network, and the loader then gets undefined. A network that is
  // named but isn't stored ends here, so that the transaction isn't looked up elsewhere.
  if (!account || (key && !network)) return;

  if (!(await makeRoom(AppScreens.Modal.TransactionLoader))) return;
  // Removes the details of an earlier transaction, so that the new one doesn't open on top of
  // them.
  if (NavigationService.getCurrentScreen() === AppScreens.Transaction.Details) await Navigator.pop();
  // An account that the user has hidden is not to become the default one through a tapped message.
  const makesDefault = !account.hidden;
  await Navigator.showModal(AppScreens.Modal.TransactionLoader, { hash, account, network, makesDefault });
}
