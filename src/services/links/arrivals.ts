/**
 * Links and push messages that the user has opened. They wait during the first run, while the app is locked or behind
 * others, and while a signature is under way; then they act once, in order.
 */
import { NavigationService, RootType } from '#/app/navigation/navigation-service';
import { Navigator } from '#/app/navigation/navigator';
import { AppService, AppStateStatus } from '#/app/state/app-service';
import { AppScreens } from '#/base/constants';
import { LoggerService } from '#/base/logger';
import { Navigation } from '#/platform/navigation';
import { AuthenticationService } from '#/services/authentication-service';

const logger = LoggerService.createLogger('Arrivals');
let last: Promise<void> = Promise.resolve();
let signatures = 0;
/** Shows what has become of the last signature. A request that came in its way would not be seen. */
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

const onGone = ({ componentId }: { componentId: string }): void => {
  if (componentId === outcomeScreen) outcomeScreen = undefined;
  lookAgain();
};
Navigation.events().registerModalDismissedListener(onGone);
Navigation.events().registerComponentDidDisappearListener(onGone);

/** A review is a modal, the Send screen is none. */
function findOutcome(): string | undefined {
  const sending = AppScreens.Transaction.Payment;
  return (
    NavigationService.getCurrentModal() ?? (NavigationService.getCurrentScreen() === sending ? sending : undefined)
  );
}

const mayAct = async () =>
  (await AuthenticationService.isUnlocked()) &&
  AppService.currentAppState === AppStateStatus.Active &&
  NavigationService.getCurrentRoot() === RootType.DefaultRoot &&
  signatures === 0 &&
  outcomeScreen === undefined;

async function untilFree(): Promise<void> {
  for (;;) {
    const change = new Promise<void>((resolve) => waiting.push(resolve));
    if (await mayAct()) return;
    await change;
  }
}

export const Arrivals = {
  add(act: () => Promise<void>): void {
    last = last
      .then(untilFree)
      .then(act)
      .catch((failure) => logger.error('What was opened failed', failure));
  },

  /** Makes room for a screen. While it was being prepared, the user may have begun to sign, or the app was locked. */
  async clearTheWay(next?: string): Promise<void> {
    await untilFree();
    // It won't open a second time: whoever is busy with it keeps what he has opened there.
    if (next && next === NavigationService.getCurrentModal()) return;
    await Navigator.dismissTopOverlay();
  },

  /** Nothing acts until the given function is called. After a signature its outcome is read first. */
  holdForSignature(): (isSigned: boolean) => void {
    signatures += 1;
    let isHeld = true;
    return (isSigned) => {
      if (!isHeld) return;
      isHeld = false;
      signatures -= 1;
      if (isSigned) outcomeScreen = findOutcome();
      lookAgain();
    };
  },
};
