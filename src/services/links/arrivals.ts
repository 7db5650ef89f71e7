/**
 * Links and push messages that people have opened. Each of them acts once, in order, as soon as people may be
 * interrupted. A screen on which they have begun something is only closed if they agree, and so is a question for which a
 * signature waits.
 */
import { Prompt } from '#/app/dialogs';
import { tellMissingPart } from '#/app/dialogs/missing-part';
import { Navigator } from '#/app/navigation/navigator';
import type { TabKey } from '#/app/navigation/options';
import type { ScreenId } from '#/app/navigation/screens';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { PartMissing } from '#/platform/late-parts';
import { Navigation } from '#/platform/navigation';
import { giveUpCards } from '#/services/cards/card-session';
import { Interruptions } from '#/services/interruptions';

const logger = LoggerService.createLogger('Arrivals');
let last: Promise<unknown> = Promise.resolve();
/** The names of links that wait or are being opened. A second tap on the same link has no effect. */
const underWay = new Set<string>();
/** The number of links so far. If people refuse to leave their screen, all links up to this number are dropped. */
let arrived = 0;
let refused = 0;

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
  await Interruptions.untilAllowed();
  if (Interruptions.isBusy(findForm(), from)) {
    const since = Interruptions.countSignatures();
    if (!(await askToLeave())) return false;
    await giveUpCards();
    // People may have signed something meanwhile. They can read the result first.
    await Interruptions.untilAllowed(since);
  }
  await Navigator.uncover();
  if (findForm()) await Navigator.popToRoot();
  return true;
}

export const Arrivals = {
  /** `name` identifies the link or message, and `act` opens it. */
  add(name: string, act: () => Promise<unknown>): void {
    if (underWay.has(name)) return;
    underWay.add(name);
    const settle = Interruptions.announce();
    arrived += 1;
    const number = arrived;
    const since = Interruptions.countSignatures();
    last = last
      .then(() => Interruptions.untilAllowed(since))
      .then(() => (number > refused ? act() : undefined))
      .catch((failure) => {
        logger.error('What was opened failed', failure);
        if (failure instanceof PartMissing) tellMissingPart(failure.obstacle);
      })
      .finally(() => {
        underWay.delete(name);
        settle();
      });
  },

  /**
   * Closes everything that is in the way of the next screen, or everything if `next` is missing. Resolves to `false` if
   * people want to stay where they are. Call it before you prepare the screen and again before you show it, because
   * people may have begun something else meanwhile.
   */
  async makeRoom(next?: ScreenId): Promise<boolean> {
    const hasRoom = await clear(() => Interruptions.formInTheWayOf(next));
    if (!hasRoom) refused = arrived;
    return hasRoom;
  },

  /**
   * For screens that people open themselves. Forms stay open below them, except the one that is opened again. The modal
   * `from`, where people have opened it, is closed without a question.
   */
  makeRoomAbove(next: ScreenId, from?: ScreenId): Promise<boolean> {
    return clear(() => (Interruptions.formInTheWayOf(next) === next ? next : undefined), from);
  },

  /**
   * Closes the screens with which people have added an account. If they had begun something else before, they are back
   * there. Otherwise they see the first screen of `tab`, or of the same tab if it is missing.
   */
  async leaveAccounts(tab?: TabKey): Promise<void> {
    const form = Interruptions.findOtherForm();
    const closed = form ? Navigation.popAbove(form) : Navigator.popToRoot();
    // People may press another tab while the screens are still moving, and then want to see that one.
    if (tab && !form) Navigator.navigateToTab(tab);
    await closed;
  },
};
