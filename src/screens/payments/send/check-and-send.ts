/**
 * What happens after people have slid to pay: the last checks and questions, and then the payment itself.
 */
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { enterTag } from '#/screens/payments/enter-destination-tag/enter-tag';
import { AuthenticationService } from '#/services/authentication-service';
import { holdsSecret } from '#/services/links/holds-secret';
import { canSend } from '#/services/payments/available-amount';
import { findNews, type Shown } from './second-look';
import type { SendSession } from './send-session';

/** Runs the action when the form can change again. Messages and changes after the slide wait for that. */
const whenFree = ({ standstill }: SendSession, action: () => unknown) => void standstill.whenOver().then(action);

export async function checkAndSend(session: SendSession, shown: Shown): Promise<void> {
  const { source, destination, line, amountValue, confirmedDestinationTag } = session;
  const { presence } = AuthenticationService;
  const tag = destination?.tag;
  const refuse = (text: string) => whenFree(session, () => Prompt(Localize.t('global.error'), text));
  if (Number(amountValue.value) === 0) return refuse(Localize.t('send.pleaseEnterAmount'));
  if (source?.balance === 0) return refuse(Localize.t('account.accountIsNotActivated'));
  if (line && !canSend(line)) return whenFree(session, () => session.offerMaximum('0'));
  if (holdsSecret(session.memo) && !(await confirmSecret(session))) return;
  // People compare a tag once before they pay. Issuers don't have to, because they can issue the same amount again.
  if (tag !== undefined && tag !== confirmedDestinationTag && !line?.obligation) {
    const answer = await confirmTag(session, tag);
    if (answer === 'change') return whenFree(session, () => changeTag(session));
    if (answer !== 'right') return;
    session.confirmedDestinationTag = tag;
  }
  const news = await findNews(session, shown);
  // If the app was locked meanwhile, another person may have unlocked it, who hasn't agreed to the payment.
  if (session.isOver || presence.aborted) return;
  if (!news) return pay(session);
  whenFree(session, async () => (await news()) && session.standstill.during(() => pay(session)));
}

async function pay(session: SendSession): Promise<void> {
  const text = await session.send();
  const buttons = [{ text: Localize.t('global.ok') }];
  if (text) whenFree(session, () => Navigator.showAlertModal({ type: 'error', text, buttons }));
}

/**
 * Asks before a secret is sent in a memo. A memo stays public forever, and people who find the secret there can take
 * the money.
 */
const confirmSecret = (session: SendSession) =>
  session.confirm({
    title: Localize.t('global.danger'),
    message: `${Localize.t('send.memoPublicWarning')}\n\n${Localize.t('account.neverSharePrivateKey')}`,
    proceed: Localize.t('global.doIt'),
    style: 'destructive',
  });

const confirmTag = (session: SendSession, tag: number) =>
  session.ask(AppScreens.Overlay.ConfirmDestinationTag, (answer: (answer: 'right' | 'change') => void) => ({
    destinationTag: String(tag),
    onConfirm: () => answer('right'),
    onChange: () => answer('change'),
  }));

/** The summary also has a button for this. */
export async function changeTag(session: SendSession): Promise<void> {
  const { destination } = session;
  if (destination) await enterTag(session, destination, 'set', session.setDestinationTag);
}
