/**
 * Acts on a recognised text: one row for each kind that leads somewhere. Links and the scanner share it, and differ only in
 * how they make room for the screen that opens.
 */
import { confirm, tell } from '#/app/dialogs/questions';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { openKiplet } from '#/services/kiplets/open-kiplet';
import { openReview } from '#/services/payload/open-review';
import type { KipletOrigin, PayloadOrigin } from '#/services/payload/origins';
import { Payload } from '#/services/payload/payload';
import { openDestination } from './open-destination';
import type { Reading } from './read-text';
import { StringType } from './string-type';
import { requestOfTemplate } from './trust-line-template';

export interface Source {
  origin: PayloadOrigin & KipletOrigin;
  /** The text as it came: a Kiplet learns it. */
  kipletData: object;
  /** Closes what is in the way of the next screen. */
  clearTheWay(next?: string): Promise<void>;
}

type Handlers = {
  [Type in StringType]?: (reading: Extract<Reading, { type: Type }>, source: Source) => Promise<unknown>;
};

/** Each answers false when the user has said no, or nothing could be opened. */
const handlers: Handlers = {
  async [StringType.VornPayloadReference]({ uuid }, { origin, clearTheWay }) {
    const payload = await Payload.from(uuid, origin);
    await clearTheWay(AppScreens.Modal.ReviewTransaction);
    return openReview(payload);
  },

  async [StringType.XrplSignedTransaction]({ txblob }, { clearTheWay }) {
    const isMeant = await confirm({
      title: Localize.t('global.signedTransaction'),
      message: Localize.t('global.signedTransactionDetectedSubmit'),
      proceed: Localize.t('global.submit'),
    });
    if (!isMeant) return false;
    await clearTheWay();
    return Navigator.showModal(AppScreens.Modal.Submit, { txblob }, { modalPresentationStyle: 'fullScreen' });
  },

  async [StringType.XrplTransactionTemplate]({ template }, { clearTheWay }) {
    const payload = requestOfTemplate(template);
    await clearTheWay(AppScreens.Modal.ReviewTransaction);
    return openReview(payload);
  },

  [StringType.XrplDestination]: openDestination,
  [StringType.PayId]: openDestination,

  async [StringType.VornKiplet]({ kiplet, params }, { origin, kipletData, clearTheWay }) {
    await clearTheWay();
    return openKiplet({ identifier: kiplet, origin, originData: kipletData, params });
  },

  async [StringType.XrplAltFamilySeedAlphabet]({ type: _, ...alternativeSeedAlphabet }, { clearTheWay }) {
    await clearTheWay();
    return Navigator.push(AppScreens.Account.Import, { alternativeSeedAlphabet });
  },

  async [StringType.VornFeature](reading, { clearTheWay }) {
    if (!isKnownFeature(reading)) return false;
    const isMeant = await confirm({
      title: Localize.t('global.warning'),
      message: Localize.t('account.importSecretWithoutChecksumWarning'),
      proceed: Localize.t('global.continue'),
      style: 'destructive',
    });
    if (!isMeant) return false;
    await clearTheWay();
    return Navigator.push(AppScreens.Account.Import, { importOfflineSecretNumber: true });
  },
};

const isKnownFeature = ({ feature, variant }: Extract<Reading, { type: 'VornFeature' }>) =>
  feature === 'secret' && variant === 'offline-secret-numbers';

export const leadsSomewhere = (reading: Reading): boolean =>
  reading.type === StringType.VornFeature ? isKnownFeature(reading) : Object.hasOwn(handlers, reading.type);

/** Answers whether something opened. What went wrong was told by then. */
export async function openReading(reading: Reading, source: Source): Promise<boolean> {
  // The table pairs each kind with a handler for it.
  const handler = handlers[reading.type] as ((reading: Reading, source: Source) => Promise<unknown>) | undefined;
  try {
    return Boolean(await handler?.(reading, source));
  } catch (failure) {
    await tell(Localize.t('global.error'), LoggerService.normalizeError(failure));
    return false;
  }
}
