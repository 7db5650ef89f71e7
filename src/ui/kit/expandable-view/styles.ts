import { AppFonts, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  container: {
    width: '100%',
    backgroundColor: '$tint',
    borderRadius: 15,
  },
  title: {
    padding: 10,
    backgroundColor: '$lightGrey',
    borderTopLeftRadius: 15,
    borderTopRightRadius: 15,
  },
  titleText: {
    fontFamily: AppFonts.base.familyBold,
    fontSize: AppFonts.subtext.size,
    color: '$textPrimary',
  },
  area: {
    overflow: 'hidden',
  },
  closed: {
    display: 'none',
  },
  content: {
    padding: 10,
  },
  footer: {
    alignItems: 'center',
    padding: 5,
    backgroundColor: '$lightGrey',
    borderBottomLeftRadius: 15,
    borderBottomRightRadius: 15,
  },
  icon: {
    tintColor: '$contrast',
  },
});
