/**
 * Shown in place of a part that can't be loaded any more, because the server has a newer version of the app.
 */
import { startAgain } from '#/app/dialogs/missing-part';
import { Localize } from '#/base/localize';
import { LoadFailure } from './load-failure';

export const WasUpdated = () => (
  <LoadFailure
    action={Localize.t('global.startAgain')}
    label={Localize.t('errors.wasUpdated')}
    onRetry={startAgain}
    type="info"
  />
);
