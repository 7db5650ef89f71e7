/**
 * What becomes of a text that was scanned or pasted: it goes to whoever opened the scanner, or where its kind leads.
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
import { isMakersHost, type Reading, readText } from '#/services/links/read-text';
import { StringType } from '#/services/links/string-type';
import { loadTranslation } from './load-translation';

export interface ScanWishes {
  /** The kind of text that is wanted. With it `onRead` gets what the text holds, without it the text itself. */
  type?: string;
  onRead?: (result: never) => void;
  /** Texts of other kinds lead where they lead without an opener. */
  fallback?: boolean;
  /** Kinds that are never handed over. With secrets among them, no text that holds one is. */
  blackList?: StringType[];
}

interface ScannedText {
  text: string;
  isPasted: boolean;
  /** Closes the scanner, and answers whether it was still there. */
  leave: () => Promise<boolean>;
}

/** Answers whether the scanner is to read on. */
export async function takeText({ type, onRead, fallback, blackList = [] }: ScanWishes, scanned: ScannedText) {
  const { text, leave } = scanned;
  const reading = readText(text);
  const kind = reading.type === StringType.PayId ? StringType.XrplDestination : reading.type;
  // Each opener says what it takes by the kind that it asks for.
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

/** Answers whether the text has led somewhere. */
async function follow(reading: Reading, { text, isPasted, leave }: ScannedText): Promise<boolean> {
  const makeRoom: typeof Arrivals.makeRoom = async (next) => {
    const isHere = await leave();
    if (!(await Arrivals.makeRoom(next))) return false;
    // Who scans a whole request in the middle of a payment has that one in mind, and must not find the other one afterwards.
    if (isHere) await Navigator.popToRoot();
    return true;
  };
  if (targetOf(reading)) {
    return openReading(reading, { origin: 'QR', kipletData: { content: text }, makeRoom });
  }
  if (reading.type === StringType.VornTranslation) return loadTranslation(reading.uuid, leave);

  const url = URL.canParse(text.trim()) ? new URL(text.trim()) : undefined;
  if (url && isMakersPage(url)) {
    if (!url.pathname.startsWith('/tangem')) return openPage(url, leave);
    return (await makeRoom(AppScreens.Account.Add)) && Navigator.push(AppScreens.Account.Add);
  }
  const message = isPasted ? 'scan.invalidClipboardDateTryNewOneOrTryAgain' : 'scan.invalidQRTryNewOneOrTryAgain';
  await tell(Localize.t('global.warning'), refusalOf(reading) ?? Localize.t(message));
  return false;
}

/** Nobody has pressed anything lately, and without a press, browsers open no page. */
async function openPage({ href, host }: URL, leave: ScannedText['leave']): Promise<boolean> {
  const title = Localize.t('global.openInBrowser');
  if (!(await confirm({ title, message: host, proceed: Localize.t('global.continue') }))) return false;
  await Linking.openURL(href);
  await leave();
  return true;
}

/** What begins with "detect" is for the app alone. If it can't read it, a browser can't either. */
const isMakersPage = ({ protocol, host, pathname }: URL) =>
  protocol === 'https:' &&
  (settings.helpHosts.includes(host) || (isMakersHost(host) && !/^\/detect\b/i.test(pathname)));
