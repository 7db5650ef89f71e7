/**
 * Changes the theme when the system's appearance changes between light and dark, if people have chosen that.
 */
import { Appearance } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { StyleService } from '#/app/theme';
import { LoggerService } from '#/base/logger';
import { CoreRepository } from '#/storage/repositories';
import { onReturn } from './on-return';

const logger = LoggerService.createLogger('Theme');

let stop = () => {};

/** It is safe to call this several times. */
export function followSystemAppearance(): void {
  stop();
  const stopReturns = onReturn(() => {
    if (themeDisagrees()) void switchIfWanted();
  });
  const appearance = Appearance.addChangeListener(switchIfWanted);
  stop = () => {
    stopReturns();
    appearance.remove();
  };
}

function themeDisagrees(): boolean {
  const light = StyleService.getCurrentTheme() === 'light';
  const system = Appearance.getColorScheme();
  return system === 'light' ? !light : system === 'dark' && light;
}

async function switchIfWanted(): Promise<void> {
  try {
    const settings = CoreRepository.getSettings();
    // The appearance doesn't change during the first run.
    if (!settings.initialized || !settings.themeAutoSwitch) return;
    await Navigator.awaitSafeThemeSwitch();
    await StyleService.initialize(settings);
    requestAnimationFrame(() => Navigator.switchTheme());
  } catch (failure) {
    logger.error('The theme could not follow the system', failure);
  }
}
