/**
 * Acts on a recognised text: one row for each kind that leads somewhere. Links and the scanner share it, and differ only in
 * how they make room for the screen that opens: nothing is shown without it.
 */
import { confirm, tell } from '#/app/dialogs/questions';
import { Navigator } from '#/app/navigation/navigator';
import type { ScreenId } from '#/app/navigation/screens';
import { AppScreens } from '#/base/constants';
import { describeFailure } from '#/base/failure';
import { term } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { openKiplet } from '#/services/kiplets/open-kiplet';
import { isUnderReview, openReview } from '#/services/payload/open-review';
import type { KipletOrigin, PayloadOrigin } from '#/services/payload/origins';
import { Payload } from '#/services/payload/payload';
import { hasPrice, prepareDestination } from './open-destination';
import { GivenUp, whileOpening } from './opening-notice';
import type { Reading } from './read-text';
import { StringType } from './string-type';
import { requestOfTemplate } from './trust-line-template';

export interface Source {
  origin: PayloadOrigin & KipletOrigin;
  /** The text as it came: a Kiplet learns it. */
  kipletData: object;
  /** Closes what is in the way of the next screen. Answers false when the user would rather stay there. */
  makeRoom(next?: ScreenId): Promise<boolean>;
}

/** Shows what was prepared, and answers whether it came up. Nothing is to be shown when the user has said no. */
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

/** Why a text that asks for money leads nowhere. */
export const refusalOf = (reading: Reading): string | undefined =>
  reading.type === StringType.Invalid && reading.amount !== undefined
    ? Localize.t('global.amountCannotBeRead', { amount: term(reading.amount) })
    : undefined;

/** The screen that it leads to, if to any. */
export function targetOf(reading: Reading): ScreenId | undefined {
  const { Account, Modal, Transaction } = AppScreens;
  switch (reading.type) {
    case StringType.VornPayloadReference:
    case StringType.XrplTransactionTemplate:
      return Modal.ReviewTransaction;
    case StringType.XrplDestination:
      return hasPrice(reading) ? Modal.ReviewTransaction : Transaction.Payment;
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

/** The request is on the screen already, wherever it was opened. */
export const isOpen = (reading: Reading): boolean =>
  reading.type === StringType.VornPayloadReference && isUnderReview(reading.uuid);

/** Answers whether something opened. What went wrong was told by then. */
export async function openReading(reading: Reading, source: Source): Promise<boolean> {
  // The table pairs each kind with a handler for it.
  const prepare = handlers[reading.type] as ((reading: Reading, source: Source) => Promise<Opening>) | undefined;
  try {
    const show = await prepare?.(reading, source);
    return show !== undefined && (await source.makeRoom(targetOf(reading))) && (await show());
  } catch (failure) {
    if (!(failure instanceof GivenUp)) await tell(Localize.t('global.error'), describeFailure(failure));
    return false;
  }
}
