import { AppSizes, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  container: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    alignSelf: 'stretch',
    height: AppSizes.heightPercentageToDP(9),
    paddingHorizontal: 20,
    backgroundColor: '$background',
    zIndex: 99999,
  },
  slot: {
    height: '100%',
    // The slot ends at the edge of the screen, which would cut off the outline of the focus.
    outlineOffset: -2,
    justifyContent: 'center',
    minWidth: 0,
  },
  left: {
    alignItems: 'flex-start',
  },
  center: {
    alignItems: 'center',
  },
  right: {
    alignItems: 'flex-end',
  },
  inset: {
    marginHorizontal: 16,
  },
  body: {
    flexDirection: 'row',
    alignItems: 'center',
  },
  bodyWide: {
    maxWidth: '100%',
  },
  text: {
    flexShrink: 1,
    textAlign: 'center',
    color: '$contrast',
  },
  icon: {
    tintColor: '$textPrimary',
  },
  /** Puts the tip of the arrow on the edge of the content. Its picture begins with an empty part. */
  back: {
    marginLeft: -10,
  },
});
