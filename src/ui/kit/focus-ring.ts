/**
 * The ring of the focus, for a box that frames the field in use.
 */
export const focusRing = {
  outlineColor: '$blueInk',
  outlineOffset: 2,
  outlineStyle: 'solid',
  outlineWidth: 2,
} as const;
