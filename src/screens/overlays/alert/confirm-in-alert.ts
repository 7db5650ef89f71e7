import { Navigator } from '#/app/navigation/navigator';
import { Localize } from '#/base/localize';
import type { AlertOverlayProps } from './alert-overlay';

interface AlertQuestion extends Pick<AlertOverlayProps, 'type' | 'title' | 'text'> {
  back?: string;
  proceed?: string;
  /** `true` if people usually go on. The button for that is then the more visible one. */
  isUsual?: boolean;
}

/** Resolves to `true` if people want to go on, and to `false` also if the alert can't open or something else closes it. */
export function confirmInAlert({
  back = Localize.t('global.cancel'),
  proceed = Localize.t('global.continue'),
  isUsual = false,
  ...alert
}: AlertQuestion): Promise<boolean> {
  return new Promise((resolve) => {
    const buttons = [
      { text: back, type: 'dismiss' as const, light: isUsual, onPress: () => resolve(false) },
      { text: proceed, type: 'continue' as const, light: !isUsual, onPress: () => resolve(true) },
    ];
    Navigator.showAlertModal({ ...alert, buttons }).then((isShown) => isShown || resolve(false));
  });
}
