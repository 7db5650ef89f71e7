import { AppFonts, StyleService } from '#/app/theme';

export const styles = StyleService.create({
  card: { paddingVertical: 5 },
  rule: { marginVertical: 5 },
  tag: { fontFamily: AppFonts.base.family, fontSize: AppFonts.subtext.size * 0.9, color: '$textSecondary' },
  // The dots end on the line, not the empty part of their picture.
  menu: { marginRight: -10 },
});
