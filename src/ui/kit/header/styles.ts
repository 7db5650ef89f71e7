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
  /** Keeps the room of an icon, and a gap, from a long title. */
  besideTitle: {
    minWidth: AppSizes.moderateScale(30) + 10,
  },
  /** Three fifths of the row. A longer title also gets the room that the icons leave free. */
  title: {
    flexShrink: 1,
    minWidth: '60%',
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
