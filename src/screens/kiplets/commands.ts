/**
 * The commands that the page of a Kiplet can send to the wallet. Each command checks the members that it reads. Pages
 * only get copies of what people have chosen to share.
 */

import { Share } from 'react-native';
import { openAddress } from '#/app/dialogs/open-address';
import { tell } from '#/app/dialogs/questions';
import { Navigator } from '#/app/navigation/navigator';
import { StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { describeFailure } from '#/base/failure';
import { quotation, readableText } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { StringTypeCheck } from '#/base/strings';
import { VeriffSdk } from '#/platform/modules/identity';
import { Navigation } from '#/platform/navigation';
import { isAfterOnePress } from '#/platform/navigation/unread';
import { confirmInAlert } from '#/screens/overlays/alert/confirm-in-alert';
import type { DestinationPickerModalProps } from '#/screens/payments/destination-picker/destination-picker-modal';
import { holdsSecret } from '#/services/links/holds-secret';
import { StringType } from '#/services/links/string-type';
import { decline } from '#/services/payload/decline';
import { openReview } from '#/services/payload/open-review';
import { Payload } from '#/services/payload/payload';
import { refreshSignRequests } from '#/services/payload/refresh-sign-requests';
import type { Asker, KipletSession } from './session';

/** A message from the page. It may contain anything. */
export type PageMessage = Record<string, unknown>;

interface Context extends Asker {
  session: KipletSession;
}

const LONGEST_ADDRESS = 200;

/** People must see where a link leads, so only the part after the host is shortened. */
function shorten({ href, origin }: URL): string {
  const longest = Math.max(LONGEST_ADDRESS, origin.length + 1);
  return href.length > longest ? `${href.slice(0, longest)}...` : href;
}

/** Asks people before anything leaves the wallet. */
const ask = (text: string) =>
  confirmInAlert({ type: 'warning', title: Localize.t('global.notice'), text, isUsual: true });

/** Log entries may contain any data. Data that JSON can't represent becomes text. */
function copyData(data: unknown): unknown {
  try {
    return JSON.parse(JSON.stringify(data));
  } catch {
    return String(data);
  }
}

const copyLogs = (): object[] =>
  LoggerService.getLogs()
    .map((entry) => ({ ...entry, data: copyData(entry.data) }))
    .filter(({ message, data }) => {
      // JSON writes a new line as "\n", and the "n" would join the next word.
      const written = JSON.stringify(data).replace(/\\./g, ' ');
      return !holdsSecret(`${message} ${written}`);
    });

type Command = (message: PageMessage, context: Context) => unknown;

/** What a Kiplet's page can ask for, by the name of the command. */
export const KipletMethods = {
  async openSignRequest({ uuid }, context) {
    if (!StringTypeCheck.isValidUUID(uuid)) return;
    const stay = Navigation.untilLeft(AppScreens.Modal.KipletBrowser);
    try {
      const payload = await Payload.from(uuid, 'KIPLET');
      if (!context.isHere()) return;
      const answer = () => {
        const reason = payload.isSigned() ? 'SIGNED' : 'DECLINED';
        context.report({ method: 'payloadResolved', reason, uuid: payload.getPayloadUUID() });
      };
      const giveUp = async () => {
        // The page may ask again for the same payment. People must not find this request in the list, and pay both.
        if (Navigation.openModals().includes(AppScreens.Modal.KipletBrowser)) await decline(payload, 'APP');
        answer();
      };
      const account = context.session.account?.address;
      // People have opened something else meanwhile, so the review isn't shown. The page still waits for an answer.
      if (stay.aborted) await giveUp();
      else await openReview(payload, { account, onResolve: answer, onDecline: answer, onClose: giveUp });
    } catch (failure) {
      if (context.isHere() && !stay.aborted) await tell(Localize.t('global.error'), describeFailure(failure));
    }
  },

  scanQr(_, { answer }) {
    const props = {
      blackList: [StringType.XrplSecret, StringType.VornPairingToken],
      onRead: (qrContents: string) => answer({ method: 'scanQr', qrContents, reason: 'SCANNED' }),
      onClose: () => answer({ method: 'scanQr', reason: 'USER_CLOSE' }),
    };
    // One press in the scanner gives the page what is in the clipboard.
    return Navigator.showModal(AppScreens.Modal.Scan, props, { isQuestion: true });
  },

  selectDestination({ ignoreDestinationTag }, { answer }) {
    const props: DestinationPickerModalProps = {
      ignoreDestinationTag: Boolean(ignoreDestinationTag),
      onSelect(chosen, advisory) {
        const { address, name, tag, source, kycApproved } = chosen;
        const destination = { address, name, tag, source, kycApproved };
        const { exist, danger, possibleExchange, blackHole, disallowIncomingXRP, requireDestinationTag } = advisory;
        const info = { exist, danger, possibleExchange, blackHole, disallowIncomingXRP, requireDestinationTag };
        answer({ method: 'selectDestination', destination, info, reason: 'SELECTED' });
      },
      onClose: () => answer({ method: 'selectDestination', reason: 'USER_CLOSE' }),
    };
    // People who have pressed "Choose" in the page may go on at once. Those who press again and again mean the page.
    return Navigator.showModal(AppScreens.Modal.DestinationPicker, props, { isQuestion: !isAfterOnePress() });
  },

  async getLogs(_, { answer }) {
    const isAgreed = await ask(Localize.t('global.kipletWantsToSendSessionLogs'));
    if (isAgreed) answer({ method: 'getLogs', result: copyLogs() });
  },

  async kycVeriff({ sessionUrl }, { answer }) {
    if (!StringTypeCheck.isValidURL(sessionUrl)) return;
    const branding = { themeColor: StyleService.value('$blue'), buttonCornerRadius: 28 };
    answer({ method: 'kycVeriff', result: await VeriffSdk.launchVeriff({ branding, sessionUrl }) });
  },

  /**
   * People see the same address that is opened. Its special characters are escaped, so it can't contain sentences that
   * look like the wallet's own.
   */
  async openBrowser({ url }, { session }) {
    if (!StringTypeCheck.isValidURL(url) || !URL.canParse(url)) return;
    const address = new URL(url);
    const { href, username, password } = address;
    // A user name in front of the host is only used to make people think that it is the host.
    if (username || password) return;
    if (session.kiplet.special?.includes('URL_LAUNCH_NO_CONFIRMATION')) return openAddress(href);
    const names = { kiplet: quotation(session.shownTitle), url: shorten(address) };
    const text = Localize.t('global.kipletWantsToOpenURLNotice', names);
    if (await ask(text)) await openAddress(href);
  },

  /** Only for the account that the page knows. Otherwise it could find out which other addresses belong to the user. */
  txDetails({ tx, account }, { session }) {
    if (!StringTypeCheck.isValidHash(tx) || !session.account || account !== session.account.address) return;
    return Navigator.showModal(AppScreens.Modal.TransactionLoader, { hash: tx, account: session.account });
  },

  share: ({ text }) =>
    typeof text === 'string' && text !== '' && Share.share({ message: readableText(text) }).catch(() => {}),

  kipletNavigate({ kiplet, title, ...data }, { session }) {
    if (!StringTypeCheck.isValidKipletIdentifier(kiplet)) return;
    session.navigateTo({ ...data, kiplet, title: typeof title === 'string' ? title : undefined });
  },

  close({ refreshEvents }) {
    if (refreshEvents) refreshSignRequests();
    return Navigator.dismissModal(AppScreens.Modal.KipletBrowser);
  },

  /** The gate handles this message before it looks for commands. */
  ready() {},
  /** These are names of events. As commands they have no effect. */
  payloadResolved() {},
  networkSwitch() {},
} satisfies Record<string, Command>;

export const isCommandName = (name: unknown): name is keyof typeof KipletMethods =>
  typeof name === 'string' && Object.hasOwn(KipletMethods, name);
