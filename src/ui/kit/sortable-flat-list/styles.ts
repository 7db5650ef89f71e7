import { StyleService } from '#/app/theme';

/** In a browser, rows slide to their new places. On phones, they jump. */
const glide = { transitionProperty: 'transform', transitionDuration: '180ms' };

export const styles = StyleService.create({
  grip: { cursor: 'pointer' },
  row: { position: 'absolute', left: 0, right: 0, top: 0 },
  // The list ends at the edge of its rows, and would cut off the outline of the focus.
  button: { outlineOffset: -2, borderRadius: 10 },
  rowGliding: { zIndex: 0, ...glide },
  /** The row also stays on top after people have let it go, because it still slides over other rows. */
  rowOnTop: { zIndex: 1 },
  rowHeld: {
    backgroundColor: '$background',
    borderRadius: 10,
    shadowColor: '$black',
    shadowOffset: { width: 0, height: 4 },
    shadowRadius: 12,
    shadowOpacity: 0.25,
    elevation: 8,
  },
});
