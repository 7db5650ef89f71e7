import { AppFonts, AppSizes, StyleService } from '#/app/theme';

const { scale } = AppSizes;

export const styles = StyleService.create({
  button: {
    width: '100%',
    height: scale(50),
    alignItems: 'center',
    justifyContent: 'center',
    backgroundColor: '$white',
    borderRadius: scale(75) / 6,
    shadowColor: '$grey',
    shadowOffset: { width: 0, height: 3 },
    shadowRadius: 3,
  },
  buttonSmall: { height: scale(35) },
  content: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center' },
  contentDisabled: { opacity: 0.3 },
  label: {
    fontFamily: AppFonts.base.familyBold,
    fontSize: AppFonts.base.size * 1.1,
    textAlign: 'center',
    paddingHorizontal: 5,
    color: '$black',
  },
  iconLeft: { marginRight: 3 },
  iconRight: { marginLeft: 3 },
});
