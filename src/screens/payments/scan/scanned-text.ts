/**
 * Handles a text that was scanned or pasted. It goes to the part of the app that opened the scanner, or opens the
 * screen for its kind.
 */
import { confirm, tell } from '#/app/dialogs/questions';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { Localize, type TranslationKey } from '#/base/localize';
import { settings } from '#/base/settings';
import { NetworkService } from '#/ledger/network/network-service';
import { Linking } from '#/platform/linking';
import { Arrivals } from '#/services/links/arrivals';
import { holdsSecret } from '#/services/links/holds-secret';
import { openReading, refusalOf, targetOf } from '#/services/links/open-reading';
import { isValidHost, type Reading, readText } from '#/services/links/read-text';
import { StringType } from '#/services/links/string-type';
import { loadTranslation } from './load-translation';

export interface ScanWishes {
  /**
   * The kind of text that is wanted. With it, `onRead` gets the content of the text. Without it, `onRead` gets the text
   * itself.
   */
  type?: string;
  onRead?: (result: never) => void;
  /** `true` lets texts of other kinds open their usual screen. */
  fallback?: boolean;
  /** The kinds that `onRead` never gets. If secrets are among them, it gets no text that contains a secret. */
  blackList?: StringType[];
}

interface ScannedText {
  text: string;
  isPasted: boolean;
  /** Closes the scanner. Returns `false` if it was closed earlier. */
  leave: () => Promise<boolean>;
}

/** Returns `true` when the scanner should go on reading. */
export async function takeText({ type, onRead, fallback, blackList = [] }: ScanWishes, scanned: ScannedText) {
  const { text, leave } = scanned;
  const reading = readText(text);
  const kind = reading.type === StringType.PayId ? StringType.XrplDestination : reading.type;
  // The cast is safe because each caller declares `onRead` for the kind that it asks for.
  const handOver = onRead as ((result: unknown) => void) | undefined;
  if (handOver && !type) {
    if (blackList.includes(kind) || (blackList.includes(StringType.XrplSecret) && holdsSecret(text))) return true;
    await leave();
    handOver(text);
    return false;
  }
  if (handOver && kind === type) {
    await leave();
    handOver(reading);
    return false;
  }
  if (type && !fallback) {
    await tell(Localize.t('global.error'), refusalOf(reading) ?? wrongKind(type, scanned.isPasted));
    return true;
  }
  return !(await follow(reading, scanned));
}

function wrongKind(wanted: string, isPasted: boolean): string {
  const nativeAsset = NetworkService.getNativeAsset();
  const texts: Record<string, [scanned: TranslationKey, pasted: TranslationKey]> = {
    XrplDestination: ['scan.scannedQRIsNotAccountAddress', 'scan.theClipboardDataIsNotContainAccountAddress'],
    VornPayloadReference: ['scan.scannedQRIsNotKelvoPayload', 'scan.theClipboardDataIsNotContainKelvoPayload'],
  };
  const [scanned, pasted] = texts[wanted] ?? ['scan.theQRIsNotWhatWeExpect', 'scan.theClipboardDataIsNotWhatWeExpect'];
  return Localize.t(isPasted ? pasted : scanned, { nativeAsset });
}

/** Returns `true` when the text has opened something. */
async function follow(reading: Reading, { text, isPasted, leave }: ScannedText): Promise<boolean> {
  const makeRoom: typeof Arrivals.makeRoom = async (next) => {
    const isHere = await leave();
    if (!(await Arrivals.makeRoom(next))) return false;
    // People who scan a complete request during a payment want to pay that one. The old payment must not wait for them
    // afterwards.
    if (isHere) await Navigator.popToRoot();
    return true;
  };
  if (targetOf(reading)) {
    return openReading(reading, { origin: 'QR', kipletData: { content: text }, makeRoom });
  }
  if (reading.type === StringType.VornTranslation) return loadTranslation(reading.uuid, leave);

  const url = URL.canParse(text.trim()) ? new URL(text.trim()) : undefined;
  if (url && isMakersPage(url)) {
    if (!isCardLink(url)) return openPage(url, leave);
    return (await makeRoom(AppScreens.Account.Add)) && Navigator.push(AppScreens.Account.Add);
  }
  const message = isPasted ? 'scan.invalidClipboardDateTryNewOneOrTryAgain' : 'scan.invalidQRTryNewOneOrTryAgain';
  await tell(Localize.t('global.warning'), refusalOf(reading) ?? Localize.t(message));
  return false;
}

/** Asks before it opens the page, because browsers only allow this directly after people have pressed something. */
async function openPage({ href, host }: URL, leave: ScannedText['leave']): Promise<boolean> {
  const title = Localize.t('global.openInBrowser');
  if (!(await confirm({ title, message: host, proceed: Localize.t('global.continue') }))) return false;
  await Linking.openURL(href);
  await leave();
  return true;
}

/** Matches the link on the maker's cards. His help pages about cards may have the same path. */
const isCardLink = ({ host, pathname }: URL) => isValidHost(host) && pathname.startsWith('/tangem');

/** Paths that begin with "detect" are only for the app. If it can't read one, a browser can't either. */
const isMakersPage = ({ protocol, host, pathname }: URL) =>
  protocol === 'https:' && (settings.helpHosts.includes(host) || (isValidHost(host) && !/^\/detect\b/i.test(pathname)));
