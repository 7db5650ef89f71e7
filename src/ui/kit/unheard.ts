import { Localize } from '#/base/localize';

/** For dots that stand for what is hidden: a screen reader would say each of them. */
export const unheard = () => ({ accessibilityLabel: Localize.t('global.hidden'), role: 'img' }) as const;
