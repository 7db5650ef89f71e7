/** @deprecated Import it from `#/app/theme`, with everything else to draw with. */
export { AppStyles } from '#/app/theme';
