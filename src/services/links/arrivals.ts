/**
 * Links and push messages that the user has opened, and the one place that decides what becomes of what is open already.
 *
 * They wait during the first run, while the app is locked or behind others, and while something runs that must come to its
 * end; then they act once, in order. Whatever people are busy with is closed only if they say so, and so is a question that
 * a signature waits for.
 */
import { Prompt } from '#/app/dialogs';
import { ComponentTypes, NavigationService, RootType } from '#/app/navigation/navigation-service';
import { Navigator } from '#/app/navigation/navigator';
import type { ScreenId } from '#/app/navigation/screens';
import { AppService, AppStateStatus } from '#/app/state/app-service';
import { isCardAsked } from '#/base/card';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { afterInteractions } from '#/platform/interactions';
import { Navigation } from '#/platform/navigation';
import { AuthenticationService } from '#/services/authentication-service';
import { giveUpCards } from '#/services/cards/card-session';

const { Account, Modal, Settings, Transaction } = AppScreens;

/** Modals in which nothing can be lost. Any other one may hold what somebody has begun. */
const pages: readonly string[] = [
  Transaction.Details,
  Modal.TransactionLoader,
  Modal.Help,
  Modal.MigrationExplain,
  Modal.FilterEvents,
  Modal.Scan,
];

/** Screens that people fill in. */
const forms: readonly string[] = [
  Transaction.Payment,
  Transaction.Exchange,
  Account.Import,
  Account.Generate,
  ...Object.values(Account.Edit),
  Account.Migration.CipherMigration,
  Settings.AddressBook.Add,
  Settings.AddressBook.Edit,
  Settings.ChangePasscode,
  AppScreens.Global.Picker,
];

const logger = LoggerService.createLogger('Arrivals');
let last: Promise<unknown> = Promise.resolve();
/** Links that are on their way to the screen: whoever taps twice means one. */
const underWay = new Set<string>();
/** They are counted: whoever would rather stay where he is isn't asked again for those that had come by then. */
let arrived = 0;
let refused = 0;
/** The link whose request is under review: whoever opens it again has it already. */
let underReview: string | undefined;
/** What runs, and must not be disturbed. */
let held = 0;
let signatures = 0;
/** Those on the screen that something hangs on. Each tells whether it still waits for people. */
const questions = new Set<() => boolean>();
/** Shows what has become of the last signature. */
let outcomeScreen: string | undefined;
/** They look again whenever something has changed. */
let waiting: (() => void)[] = [];

function lookAgain(): void {
  const awakened = waiting;
  waiting = [];
  for (const look of awakened) look();
}

AuthenticationService.on('lockStateChange', lookAgain);
AppService.on('appStateChange', lookAgain);
NavigationService.on('setRoot', lookAgain);
Navigation.follow(lookAgain);

const onGone = ({ componentId }: { componentId: string }): void => {
  if (componentId === outcomeScreen) outcomeScreen = undefined;
  if (componentId === Modal.ReviewTransaction) underReview = undefined;
  lookAgain();
};
Navigation.events().registerModalDismissedListener(onGone);
Navigation.events().registerComponentDidDisappearListener(onGone);

/** A review is a modal, the Send screen is none. */
function findOutcome(): string | undefined {
  const sending = Transaction.Payment;
  return (
    NavigationService.getCurrentModal() ?? (NavigationService.getCurrentScreen() === sending ? sending : undefined)
  );
}

const isAsked = () => isCardAsked() || [...questions].some((isWaiting) => isWaiting());

const mayAct = async () =>
  (await AuthenticationService.isUnlocked()) &&
  AppService.currentAppState === AppStateStatus.Active &&
  NavigationService.getCurrentRoot() === RootType.DefaultRoot &&
  // What waits for people can be ended by them, with all that hangs on it.
  (held === 0 || isAsked()) &&
  (!Navigation.hasDialog() || isCardAsked()) &&
  NavigationService.getCurrentOverlay() !== AppScreens.Overlay.CriticalProcessing &&
  // Nobody can close them unread.
  NavigationService.getCurrentModal() !== Settings.TermOfUse;

/** Nothing is on its way to the screen either. */
const stillness = () => new Promise<void>((resolve) => afterInteractions(resolve));

async function until(isRight: () => Promise<boolean>): Promise<void> {
  for (;;) {
    await stillness();
    const change = new Promise<void>((resolve) => waiting.push(resolve));
    if (await isRight()) return;
    await change;
  }
}

/** Whoever has come in the middle of a signature lets its outcome be read. `since` counts those before. */
const untilFree = (since = signatures) =>
  until(async () => (await mayAct()) && (signatures === since || outcomeScreen === undefined));

/** A modal lies over a form and leaves it as it is. */
function formInTheWayOf(next?: ScreenId): string | undefined {
  const isModal = NavigationService.getComponentType(next) === ComponentTypes.Modal;
  return isModal ? undefined : forms.find((id) => id === NavigationService.getCurrentScreen());
}

/** What somebody may have begun there would be lost. `from` is left out. */
function isBusy(form?: string, from?: ScreenId): boolean {
  if (isAsked()) return true;
  const open = form ? [...Navigation.openModals(), form] : Navigation.openModals();
  return open.some((id) => id !== from && !pages.includes(id) && id !== outcomeScreen && !Navigation.isUntouched(id));
}

const mayLeave = () =>
  new Promise<boolean>((resolve) => {
    const buttons = [
      { text: Localize.t('global.cancel'), style: 'cancel' as const, onPress: () => resolve(false) },
      { text: Localize.t('global.continue'), style: 'destructive' as const, onPress: () => resolve(true) },
    ];
    Prompt(Localize.t('global.notice'), Localize.t('global.leaveForWhatWasOpened'), buttons);
  });

/** Closes what lies over the tabs and their screens, and the form that is in the way. */
async function clear(findForm: () => string | undefined, from?: ScreenId): Promise<boolean> {
  await untilFree();
  if (isBusy(findForm(), from)) {
    const since = signatures;
    if (!(await mayLeave())) return false;
    await giveUpCards();
    // What was signed meanwhile has an outcome.
    await untilFree(since);
  }
  await Navigator.uncover();
  if (findForm()) await Navigator.popToRoot();
  return true;
}

export const Arrivals = {
  /** The name tells one link or message from others. The act may answer which screen it has opened. */
  add(name: string, act: () => Promise<ScreenId | undefined>): void {
    if (underWay.has(name)) return;
    underWay.add(name);
    arrived += 1;
    const number = arrived;
    const since = signatures;
    last = last
      .then(() => untilFree(since))
      .then(async () => {
        const isOpen = underReview === name && !Navigation.isUntouched(Modal.ReviewTransaction);
        if (isOpen || number <= refused) return;
        const isReview = (await act()) === Modal.ReviewTransaction;
        if (isReview && Navigation.openModals().includes(Modal.ReviewTransaction)) underReview = name;
      })
      .catch((failure) => logger.error('What was opened failed', failure))
      .finally(() => underWay.delete(name));
  },

  /**
   * Closes what is in the way of the screen that comes next; without one, all of it. Answers false when the user would
   * rather stay there. To be asked before anything is prepared, and again before it is shown: much may have begun meanwhile.
   */
  async makeRoom(next?: ScreenId): Promise<boolean> {
    const hasRoom = await clear(() => formInTheWayOf(next));
    if (!hasRoom) refused = arrived;
    return hasRoom;
  },

  /**
   * For what people open by themselves, above a form that stays as it is, unless it is the very one. The modal that they open
   * it `from` closes unasked.
   */
  makeRoomAbove(next: ScreenId, from?: ScreenId): Promise<boolean> {
    return clear(() => (formInTheWayOf(next) === next ? next : undefined), from);
  },

  /** Settles as soon as nobody is busy with anything that could be lost, or is about to choose something. */
  untilIdle: () =>
    until(async () => (await mayAct()) && !NavigationService.getCurrentOverlay() && !isBusy(formInTheWayOf())),

  /** Whether something waits for people. */
  isAsked,

  /** While it waits, what arrives may ask whether to close it. */
  addQuestion(isWaiting: () => boolean): { remove(): void } {
    questions.add(isWaiting);
    lookAgain();
    return {
      remove() {
        questions.delete(isWaiting);
        lookAgain();
      },
    };
  },

  /** Nothing acts until the given function is called. */
  hold(): () => void {
    held += 1;
    let isHeld = true;
    return () => {
      if (!isHeld) return;
      isHeld = false;
      held -= 1;
      lookAgain();
    };
  },

  /** After a signature its outcome is read first. */
  holdForSignature(): (isSigned: boolean) => void {
    const release = Arrivals.hold();
    const screen = findOutcome();
    return (isSigned) => {
      if (isSigned) {
        signatures += 1;
        // Whoever opens the link again wants to pay again.
        underReview = undefined;
        // Some don't stay until the end.
        outcomeScreen = screen === findOutcome() ? screen : undefined;
      }
      release();
    };
  },
};
