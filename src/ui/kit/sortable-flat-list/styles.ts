import { StyleService } from '#/app/theme';

/** In a browser rows glide to their new places; elsewhere they jump. */
const glide = { transitionProperty: 'transform', transitionDuration: '180ms' };

export const styles = StyleService.create({
  grip: { cursor: 'pointer' },
  row: { position: 'absolute', left: 0, right: 0, top: 0 },
  // The list ends with its rows, and would cut the ring of the focus.
  button: { outlineOffset: -2, borderRadius: 10 },
  rowGliding: { zIndex: 0, ...glide },
  /** Also after it was let go of, for it glides over others. */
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
