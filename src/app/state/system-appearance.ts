/**
 * Changes the theme when the system's appearance changes between light and dark, if people have chosen that.
 */
import { Appearance } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { StyleService } from '#/app/theme';
import { LoggerService } from '#/base/logger';
import { CoreRepository } from '#/storage/repositories';
import { AppService, AppStateStatus } from './app-service';

const logger = LoggerService.createLogger('Theme');

let stop = () => {};

/** It is safe to call this several times. */
export function followSystemAppearance(): void {
  stop();
  const onAppState = (state: AppStateStatus) => {
    if (state === AppStateStatus.Active && themeDisagrees()) switchIfWanted();
  };
  AppService.on('appStateChange', onAppState);
  const appearance = Appearance.addChangeListener(switchIfWanted);
  stop = () => {
    AppService.off('appStateChange', onAppState);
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
