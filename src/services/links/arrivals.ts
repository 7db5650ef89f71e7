/**
 * Links and push messages that people have opened. This file decides when they may act, and what happens to screens
 * that are open already.
 *
 * They wait during the first run, while the app is locked or in the background, and during a signature. Then each of
 * them acts once, in order. A screen on which people have begun something is only closed if they agree, and so is a
 * question for which a signature waits.
 */
import { Prompt } from '#/app/dialogs';
import { tellMissingPart } from '#/app/dialogs/missing-part';
import { ComponentTypes, NavigationService, RootType } from '#/app/navigation/navigation-service';
import { Navigator } from '#/app/navigation/navigator';
import type { TabKey } from '#/app/navigation/options';
import type { ScreenId } from '#/app/navigation/screens';
import { AppService, AppStateStatus } from '#/app/state/app-service';
import { isCardAsked } from '#/base/card';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { afterInteractions } from '#/platform/interactions';
import { PartMissing } from '#/platform/late-parts';
import { Navigation } from '#/platform/navigation';
import { AuthenticationService } from '#/services/authentication-service';
import { giveUpCards } from '#/services/cards/card-session';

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

const logger = LoggerService.createLogger('Arrivals');
let last: Promise<unknown> = Promise.resolve();
/** The names of links that wait or are being opened. A second tap on the same link has no effect. */
const underWay = new Set<string>();
/** The number of links so far. If people refuse to leave their screen, all links up to this number are dropped. */
let arrived = 0;
let refused = 0;
/** The link whose request is being reviewed. Opening it again has no effect. */
let underReview: string | undefined;
/** The number of actions that must not be disturbed at the moment. */
let held = 0;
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
  if (componentId === Modal.ReviewTransaction) underReview = undefined;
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

const mayAct = async () =>
  (await AuthenticationService.isUnlocked()) &&
  AppService.currentAppState === AppStateStatus.Active &&
  NavigationService.getCurrentRoot() === RootType.DefaultRoot &&
  // If the action waits for people, they can cancel it.
  (held === 0 || isAsked()) &&
  (!Navigation.hasDialog() || isCardAsked()) &&
  NavigationService.getCurrentOverlay() !== AppScreens.Overlay.CriticalProcessing &&
  // People must read and accept the terms first.
  NavigationService.getCurrentModal() !== Settings.TermOfUse;

/** Resolves when nothing moves on the screen. */
const stillness = () => new Promise<void>((resolve) => afterInteractions(resolve));

async function until(isRight: () => Promise<boolean>): Promise<void> {
  for (;;) {
    await stillness();
    const change = new Promise<void>((resolve) => waiting.push(resolve));
    if (await isRight()) return;
    await change;
  }
}

/** Resolves when links may act. If there was a signature after `since`, people can read its result first. */
const untilFree = (since = signatures) =>
  until(async () => (await mayAct()) && (signatures === since || outcomeScreen === undefined));

/** A modal is shown on top of a form, so it isn't in the way. */
function formInTheWayOf(next?: ScreenId): string | undefined {
  const isModal = NavigationService.getComponentType(next) === ComponentTypes.Modal;
  return isModal ? undefined : forms.find((id) => id === NavigationService.getCurrentScreen());
}

/** `true` if people could lose something that they have begun. The modal `from` doesn't count. */
function isBusy(form?: string, from?: ScreenId): boolean {
  if (isAsked()) return true;
  const open = form ? [...Navigation.openModals(), form] : Navigation.openModals();
  return open.some((id) => id !== from && !pages.includes(id) && id !== outcomeScreen && !Navigation.isUntouched(id));
}

const askToLeave = () =>
  new Promise<boolean>((resolve) => {
    const buttons = [
      { text: Localize.t('global.cancel'), style: 'cancel' as const, onPress: () => resolve(false) },
      { text: Localize.t('global.continue'), style: 'destructive' as const, onPress: () => resolve(true) },
    ];
    Prompt(Localize.t('global.notice'), Localize.t('global.leaveForWhatWasOpened'), buttons);
  });

/** Closes all modals and overlays, and the form that is in the way. Resolves to `false` if people want to keep them. */
async function clear(findForm: () => string | undefined, from?: ScreenId): Promise<boolean> {
  await untilFree();
  if (isBusy(findForm(), from)) {
    const since = signatures;
    if (!(await askToLeave())) return false;
    await giveUpCards();
    // People may have signed something meanwhile. They can read the result first.
    await untilFree(since);
  }
  await Navigator.uncover();
  if (findForm()) await Navigator.popToRoot();
  return true;
}

export const Arrivals = {
  /** `name` identifies the link or message. `act` opens it, and may return the screen that it has opened. */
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
      .catch((failure) => {
        logger.error('What was opened failed', failure);
        if (failure instanceof PartMissing) tellMissingPart(failure.obstacle);
      })
      .finally(() => {
        underWay.delete(name);
        lookAgain();
      });
  },

  /**
   * Closes everything that is in the way of the next screen, or everything if `next` is missing. Resolves to `false` if
   * people want to stay where they are. Call it before you prepare the screen and again before you show it, because
   * people may have begun something else meanwhile.
   */
  async makeRoom(next?: ScreenId): Promise<boolean> {
    const hasRoom = await clear(() => formInTheWayOf(next));
    if (!hasRoom) refused = arrived;
    return hasRoom;
  },

  /**
   * For screens that people open themselves. Forms stay open below them, except the one that is opened again. The modal
   * `from`, where people have opened it, is closed without a question.
   */
  makeRoomAbove(next: ScreenId, from?: ScreenId): Promise<boolean> {
    return clear(() => (formInTheWayOf(next) === next ? next : undefined), from);
  },

  /**
   * Closes the screens with which people have added an account. If they had begun something else before, they are back
   * there. Otherwise they see the first screen of `tab`, or of the same tab if it is missing.
   */
  async leaveAccounts(tab?: TabKey): Promise<void> {
    const form = Navigation.openScreens().findLast((id) => otherForms.includes(id));
    const closed = form ? Navigation.popAbove(form) : Navigator.popToRoot();
    // People may press another tab while the screens are still moving, and then want to see that one.
    if (tab && !form) Navigator.navigateToTab(tab);
    await closed;
  },

  /**
   * Resolves as soon as people see only the tabs and their lists, and no link or message is being opened. What comes up
   * by itself then disturbs nobody, and nothing closes it.
   */
  untilIdle: () =>
    until(
      async () =>
        (await mayAct()) &&
        underWay.size === 0 &&
        !isAsked() &&
        !NavigationService.getCurrentOverlay() &&
        Navigation.openModals().length === 0 &&
        !formInTheWayOf(),
    ),

  /** Tells whether an action waits for people. */
  isAsked,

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

  /** Keeps links waiting until the returned function is called. */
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

  /** Does the same for a signature. Afterwards people can read its result first. */
  holdForSignature(): (isSigned: boolean) => void {
    const release = Arrivals.hold();
    const screen = findOutcome();
    return (isSigned) => {
      if (isSigned) {
        signatures += 1;
        // People who open the same link again want to pay again.
        underReview = undefined;
        // The screen may have been closed before the end.
        outcomeScreen = screen === findOutcome() ? screen : undefined;
      }
      release();
    };
  },
};
