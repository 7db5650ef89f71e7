import { Localize } from '#/base/localize';

/** Returns the props for dots that stand for a hidden text. Without them, a screen reader would say every dot. */
export const unheard = () => ({ accessibilityLabel: Localize.t('global.hidden'), role: 'img' }) as const;
