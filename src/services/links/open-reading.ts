/**
 * Opens what a recognised text leads to, with one handler for each kind of text. Links and the scanner share it. They
 * only differ in how they close the screens that are in the way.
 */
import { confirm, tell } from '#/app/dialogs/questions';
import { Navigator } from '#/app/navigation/navigator';
import type { ScreenId } from '#/app/navigation/screens';
import { AppScreens } from '#/base/constants';
import { describeFailure } from '#/base/failure';
import { quote, term } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { Interruptions } from '#/services/interruptions';
import { openKiplet } from '#/services/kiplets/open-kiplet';
import { findReviewed, isUnderReview, openReview } from '#/services/payload/open-review';
import type { KipletOrigin, PayloadOrigin } from '#/services/payload/origins';
import { Payload } from '#/services/payload/payload';
import { needsReview, prepareDestination } from './open-destination';
import { GivenUp, whileOpening } from './opening-notice';
import type { Reading } from './read-text';
import { StringType } from './string-type';
import { requestOfTemplate } from './trust-line-template';

export interface Source {
  origin: PayloadOrigin & KipletOrigin;
  /** The original text, for a Kiplet that it opens. */
  kipletData: object;
  /** Closes what is in the way of the next screen. Resolves to `false` if the user wants to stay where he is. */
  makeRoom(next?: ScreenId): Promise<boolean>;
}

/** Shows the prepared screen, and resolves to `true` if it has appeared. `undefined` if the user has declined. */
export type Opening = (() => Promise<boolean>) | undefined;

type Handlers = {
  [Type in StringType]?: (reading: Extract<Reading, { type: Type }>, source: Source) => Promise<Opening>;
};

const handlers: Handlers = {
  async [StringType.VornPayloadReference]({ uuid }, { origin }) {
    const payload = await whileOpening(Payload.from(uuid, origin));
    return () => openReview(payload);
  },

  async [StringType.XrplSignedTransaction]({ txblob }) {
    const isMeant = await confirm({
      title: Localize.t('global.signedTransaction'),
      message: Localize.t('global.signedTransactionDetectedSubmit'),
      proceed: Localize.t('global.submit'),
    });
    if (!isMeant) return undefined;
    return () => Navigator.showModal(AppScreens.Modal.Submit, { txblob }, { modalPresentationStyle: 'fullScreen' });
  },

  async [StringType.XrplTransactionTemplate]({ template }) {
    const payload = requestOfTemplate(template);
    return () => openReview(payload);
  },

  [StringType.XrplDestination]: prepareDestination,
  [StringType.PayId]: prepareDestination,

  async [StringType.VornKiplet]({ kiplet, params }, { origin, kipletData }) {
    return () => openKiplet({ identifier: kiplet, origin, originData: kipletData, params });
  },

  async [StringType.XrplAltFamilySeedAlphabet]({ type: _, ...alternativeSeedAlphabet }) {
    return () => Navigator.push(AppScreens.Account.Import, { alternativeSeedAlphabet });
  },

  async [StringType.VornFeature]() {
    const isMeant = await confirm({
      title: Localize.t('global.warning'),
      message: Localize.t('account.importSecretWithoutChecksumWarning'),
      proceed: Localize.t('global.continue'),
      style: 'destructive',
    });
    if (!isMeant) return undefined;
    return () => Navigator.push(AppScreens.Account.Import, { importOfflineSecretNumber: true });
  },
};

const isKnownFeature = ({ feature, variant }: Extract<Reading, { type: 'VornFeature' }>) =>
  feature === 'secret' && variant === 'offline-secret-numbers';

/** The largest number of characters that an amount with its currency has. A longer text may be a stranger's sentence. */
const LONGEST_AMOUNT = 30;

/** Returns a message if the tag or the amount in the text is the reason why nobody can be paid. */
export function refusalOf(reading: Reading): string | undefined {
  if (reading.type !== StringType.Invalid) return undefined;
  const { hasInvalidTag, amount } = reading;
  if (hasInvalidTag) return Localize.t('send.invalidDestinationTag');
  if (amount === undefined) return undefined;
  const named = (amount.length <= LONGEST_AMOUNT && quote(amount)) || term(amount);
  return Localize.t('global.amountCannotBeRead', { amount: named });
}

/** Returns the screen that the text leads to, if there is one. */
export function targetOf(reading: Reading): ScreenId | undefined {
  const { Account, Modal, Transaction } = AppScreens;
  switch (reading.type) {
    case StringType.VornPayloadReference:
    case StringType.XrplTransactionTemplate:
      return Modal.ReviewTransaction;
    case StringType.XrplDestination:
      return needsReview(reading) ? Modal.ReviewTransaction : Transaction.Payment;
    case StringType.PayId:
      return Transaction.Payment;
    case StringType.XrplSignedTransaction:
      return Modal.Submit;
    case StringType.VornKiplet:
      return Modal.KipletBrowser;
    case StringType.XrplAltFamilySeedAlphabet:
      return Account.Import;
    case StringType.VornFeature:
      return isKnownFeature(reading) ? Account.Import : undefined;
  }
}

/** The last text that has opened a review, with its request and the number of signatures before. */
let last: { text: string; request: Payload; signatures: number } | undefined;

/**
 * Returns `true` if people are reviewing what the text asks for. It doesn't matter from where that was opened. When they
 * have signed a payment, the same text may ask for another one.
 */
export function isOpen(reading: Reading): boolean {
  if (reading.type === StringType.VornPayloadReference) return isUnderReview(reading.uuid);
  const isSame = last !== undefined && last.request === findReviewed() && last.text === JSON.stringify(reading);
  return isSame && last?.signatures === Interruptions.countSignatures();
}

/** Resolves to `true` if something has opened. After an error, people have already been told. */
export async function openReading(reading: Reading, source: Source): Promise<boolean> {
  // The compiler doesn't know that this handler belongs to the kind of this text.
  const prepare = handlers[reading.type] as ((reading: Reading, source: Source) => Promise<Opening>) | undefined;
  try {
    const show = await prepare?.(reading, source);
    const isShown = show !== undefined && (await source.makeRoom(targetOf(reading))) && (await show());
    const request = findReviewed();
    if (isShown && request) {
      last = { text: JSON.stringify(reading), request, signatures: Interruptions.countSignatures() };
    }
    return isShown;
  } catch (failure) {
    if (!(failure instanceof GivenUp)) await tell(Localize.t('global.error'), describeFailure(failure));
    return false;
  }
}
