import { AppFonts, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  card: { paddingVertical: 5 },
  rule: { marginVertical: 5 },
  tag: { fontFamily: AppFonts.base.family, fontSize: AppFonts.subtext.size * 0.9, color: '$textSecondary' },
  // The picture of the dots has an empty edge. The negative margin brings the dots themselves to the end of the line.
  menu: { marginRight: -10 },
});
