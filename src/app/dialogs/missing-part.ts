/**
 * Explains why a part of the app is missing, and offers a restart if that helps.
 */
import { RestartApp } from '#/base/app-utils';
import { Texts } from '#/base/localize/texts';
import { findObstacle, type Obstacle } from '#/platform/late-parts';
import { oneAtATime } from '#/platform/one-at-a-time';
import { Prompt } from './index';

const texts = {
  unreachable: 'errors.unableToLoadScreen',
  updated: 'errors.wasUpdated',
  unknown: 'errors.partNeedsRestart',
} as const;

export const explainMissingPart = (obstacle: Obstacle): string => Texts.t(texts[obstacle]);

export function tellMissingPart(obstacle: Obstacle): void {
  const title = Texts.t(obstacle === 'updated' ? 'global.notice' : 'global.error');
  const buttons = [
    { text: Texts.t('global.cancel'), style: 'cancel' as const },
    { text: Texts.t('global.startAgain'), onPress: startAgain },
  ];
  Prompt(title, explainMissingPart(obstacle), obstacle === 'unreachable' ? [] : buttons);
}

/** Starts the app again. The server may take a while to answer, so a second press has no effect. */
export const startAgain = oneAtATime(async () => {
  // Without the server, a restart would replace the app with an error page of the browser.
  if ((await findObstacle()) === 'unreachable') tellMissingPart('unreachable');
  else RestartApp();
});
