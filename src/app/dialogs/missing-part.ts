/**
 * Explains why a part of the app is missing, and offers a restart if that helps.
 */
import { RestartApp } from '#/base/app-utils';
import { Localize } from '#/base/localize';
import { isServerReachable } from '#/platform/late-parts';
import { Prompt } from './index';

/** `isGone` is `true` if the server has a newer version without this part. */
export function tellMissingPart(isGone: boolean): void {
  if (isGone) {
    Prompt(Localize.t('global.notice'), Localize.t('errors.wasUpdated'), [
      { text: Localize.t('global.cancel'), style: 'cancel' },
      { text: Localize.t('global.startAgain'), onPress: startAgain },
    ]);
  } else Prompt(Localize.t('global.error'), Localize.t('errors.unableToLoadScreen'));
}

/** Without the server, a restart would replace the app with an error page of the browser. */
export async function startAgain(): Promise<void> {
  if (await isServerReachable()) RestartApp();
  else tellMissingPart(false);
}
