/**
 * The outline of a box while the field in it has the focus.
 */
export const focusRing = {
  outlineColor: '$blueInk',
  outlineOffset: 2,
  outlineStyle: 'solid',
  outlineWidth: 2,
} as const;
