/**
 * Tells what people are busy with, and when something may interrupt them: a link, a message, or the news of a release.
 *
 * Nothing interrupts them during the first run, while the app is locked or in the background, and while an action runs
 * that must not be disturbed, such as a signature. An action that waits for their answer can be interrupted.
 */
import { NavigationService, RootType } from '#/app/navigation/navigation-service';
import { ComponentTypes } from '#/app/navigation/opening';
import type { ScreenId } from '#/app/navigation/screens';
import { AppService, AppStateStatus } from '#/app/state/app-service';
import { isCardAsked } from '#/base/card';
import { AppScreens } from '#/base/constants';
import { disk } from '#/platform/disk';
import { stillness } from '#/platform/interactions';
import { Navigation } from '#/platform/navigation';
import { AuthenticationService, LockStatus } from '#/services/authentication-service';

const { Account, Modal, Settings, Transaction } = AppScreens;

/** Modals in which people can't lose anything. All others may contain something that they have begun. */
const pages: readonly string[] = [
  Transaction.Details,
  Modal.TransactionLoader,
  Modal.Help,
  Modal.MigrationExplain,
  Modal.FilterEvents,
  Modal.Scan,
];

/** Screens with a form for an account of the app. */
const accountForms: readonly string[] = [
  Account.Import,
  Account.Generate,
  ...Object.values(Account.Edit),
  Account.Migration.CipherMigration,
];

const otherForms: readonly string[] = [
  Transaction.Payment,
  Transaction.Exchange,
  Settings.AddressBook.Add,
  Settings.AddressBook.Edit,
  Settings.ChangePasscode,
  AppScreens.Global.Picker,
];

const forms = [...accountForms, ...otherForms];

/**
 * How many actions must not be disturbed at the moment, how many of them end with a result that people must read, and how
 * many links and messages wait or are being opened.
 */
const underWay = { actions: 0, results: 0, arrivals: 0 };
let signatures = 0;
/**
 * Questions on the screen for which an action waits. Each function tells whether the question still waits for people.
 */
const questions = new Set<() => boolean>();
/** The screen that shows the result of the last signature. */
let outcomeScreen: string | undefined;
/** Functions that check their condition again after every change. */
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
  lookAgain();
};
Navigation.events().registerModalDismissedListener(onGone);
Navigation.events().registerComponentDidDisappearListener(onGone);

/** The review is a modal, but the Send screen is an ordinary screen. */
function findOutcome(): string | undefined {
  const sending = Transaction.Payment;
  return (
    NavigationService.getCurrentModal() ?? (NavigationService.getCurrentScreen() === sending ? sending : undefined)
  );
}

const isAsked = () => isCardAsked() || [...questions].some((isWaiting) => isWaiting());

const isAllowed = async () =>
  (await AuthenticationService.isUnlocked()) &&
  AppService.currentAppState === AppStateStatus.Active &&
  NavigationService.getCurrentRoot() === RootType.DefaultRoot &&
  // If the action waits for people, they can cancel it.
  (underWay.actions === 0 || isAsked()) &&
  (!Navigation.hasDialog() || isCardAsked()) &&
  NavigationService.getCurrentOverlay() !== AppScreens.Overlay.CriticalProcessing &&
  // People must read and accept the terms first.
  NavigationService.getCurrentModal() !== Settings.TermOfUse;

/**
 * Resolves when people have read the result of their last signature. They can't read it while the app is locked, and
 * never unlock it if nothing can be saved. If a signature is under way, the app may have to end it without a result, so
 * this returns a sentence about it.
 */
async function untilResultIsRead(): Promise<string> {
  const isLocked = () => AuthenticationService.getLockStatus() === LockStatus.LOCKED;
  const mayWonder = underWay.results > 0;
  while (underWay.results > 0 || (outcomeScreen && !isLocked())) {
    await new Promise<void>((resolve) => waiting.push(resolve));
  }
  return mayWonder ? 'If you have just paid, look at your events before you pay again.' : '';
}

disk.tellAfter(untilResultIsRead);

async function until(isRight: () => boolean): Promise<void> {
  for (;;) {
    await stillness();
    const change = new Promise<void>((resolve) => waiting.push(resolve));
    if ((await isAllowed()) && isRight()) return;
    await change;
  }
}

/** Counts something that is under way, until the returned function is called. */
function begin(kind: keyof typeof underWay): () => void {
  underWay[kind] += 1;
  let isUnderWay = true;
  return () => {
    if (!isUnderWay) return;
    isUnderWay = false;
    underWay[kind] -= 1;
    lookAgain();
  };
}

/** Returns the form that people would lose if `next` opened. A modal is shown on top of a form, so it isn't in the way. */
function formInTheWayOf(next?: ScreenId): string | undefined {
  const isModal = NavigationService.getComponentType(next) === ComponentTypes.Modal;
  return isModal ? undefined : forms.find((id) => id === NavigationService.getCurrentScreen());
}

export const Interruptions = {
  /** Keeps links and messages waiting until the returned function is called. */
  hold: () => begin('actions'),

  /** Does the same for a signature. Afterwards people can read its result first. */
  holdForSignature(): (isSigned: boolean) => void {
    const releases = [begin('actions'), begin('results')];
    const screen = findOutcome();
    return (isSigned) => {
      if (isSigned) {
        signatures += 1;
        // The screen may have been closed before the end.
        outcomeScreen = screen === findOutcome() ? screen : undefined;
      }
      for (const release of releases) release();
    };
  },

  /** While `isWaiting` returns `true`, links may ask people whether to close the question. */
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

  /** Tells whether an action waits for people. */
  isAsked,

  /** Says that a link or message waits or is being opened, until the returned function is called. */
  announce: () => begin('arrivals'),

  /** The number of signatures so far. */
  countSignatures: () => signatures,

  /**
   * Resolves when links and messages may act. If there was a signature after the first `since` ones, people can read its
   * result first.
   */
  untilAllowed: (since = signatures) => until(() => signatures === since || outcomeScreen === undefined),

  /**
   * Resolves as soon as people see only the tabs and their lists, and no link or message is being opened. What comes up
   * by itself then disturbs nobody, and nothing closes it.
   */
  untilIdle: () =>
    until(
      () =>
        underWay.arrivals === 0 &&
        !isAsked() &&
        !NavigationService.getCurrentOverlay() &&
        Navigation.openModals().length === 0 &&
        !formInTheWayOf(),
    ),

  formInTheWayOf,

  /** Returns the topmost form that people have opened for something else than an account of the app. */
  findOtherForm: () => Navigation.openScreens().findLast((id) => otherForms.includes(id)),

  /** `true` if people could lose something in a modal, in `form` or in a question. The modal `from` doesn't count. */
  isBusy(form?: string, from?: ScreenId): boolean {
    if (isAsked()) return true;
    const open = form ? [...Navigation.openModals(), form] : Navigation.openModals();
    return open.some((id) => id !== from && !pages.includes(id) && id !== outcomeScreen && !Navigation.isUntouched(id));
  },
};
