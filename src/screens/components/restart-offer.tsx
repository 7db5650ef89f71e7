/**
 * Shown in place of a part that only loads after a restart, mostly because the server has a newer version of the app.
 */
import { explainMissingPart, startAgain } from '#/app/dialogs/missing-part';
import { Localize } from '#/base/localize';
import type { Obstacle } from '#/platform/late-parts';
import { LoadFailure } from './load-failure';

export const RestartOffer = ({ obstacle }: { obstacle: Obstacle }) => (
  <LoadFailure
    action={Localize.t('global.startAgain')}
    label={explainMissingPart(obstacle)}
    onRetry={startAgain}
    type={obstacle === 'updated' ? 'info' : 'error'}
  />
);
