/**
 * Lets the theme follow the system's light or dark appearance, for those who have asked for it.
 */
import { Appearance } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { StyleService } from '#/app/theme';
import { LoggerService } from '#/base/logger';
import { CoreRepository } from '#/storage/repositories';
import { AppService, AppStateStatus } from './app-service';

const logger = LoggerService.createLogger('Theme');

let stop = () => {};

/** May be called again at any time: there is one pair of listeners. */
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
    // The first run keeps the look that it began with.
    if (!settings.initialized || !settings.themeAutoSwitch) return;
    await Navigator.awaitSafeThemeSwitch();
    await StyleService.initialize(settings);
    requestAnimationFrame(() => Navigator.switchTheme());
  } catch (failure) {
    logger.error('The theme could not follow the system', failure);
  }
}
