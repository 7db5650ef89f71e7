import { AppFonts, AppSizes, StyleService } from '#/app/theme';

const { paddingSml, scale } = AppSizes;

export const styles = StyleService.create({
  container: { flex: 1, paddingHorizontal: paddingSml, backgroundColor: '$background' },
  shapes: { position: 'absolute', inset: 0 },
  header: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'space-between',
    height: scale(54),
    marginBottom: 10,
  },
  // The negative margin makes up for the empty edge of the picture.
  logo: { width: scale(86), height: scale(28), marginLeft: -scale(1.5), resizeMode: 'contain' },
  node: {
    marginBottom: 10,
    fontFamily: AppFonts.base.familyMono,
    fontSize: AppFonts.subtext.size * 0.95,
    color: '$textSecondary',
  },
  /** Its background covers the shapes behind the page. */
  backupWarning: { marginBottom: 15, backgroundColor: '$background', borderRadius: AppSizes.cardRadius },
  actions: { flexDirection: 'row', gap: 10, marginVertical: 20 },
  action: { flex: 1, minWidth: 0 },
  plainAction: { backgroundColor: '$tint' },

  welcomeTexts: { flex: 1, alignItems: 'center', gap: 10 },
  /** Stands in the middle of the space that the texts leave. */
  welcomeLogo: { width: scale(160), height: scale(50), marginVertical: 'auto', resizeMode: 'contain' },
  welcomeText: { maxWidth: 280, textAlign: 'center', color: '$textSecondary' },
  welcomeButtons: { alignSelf: 'stretch', gap: 10, paddingVertical: paddingSml },
  or: {
    fontFamily: AppFonts.base.familyBold,
    fontSize: AppFonts.small.size,
    textAlign: 'center',
    color: '$textSecondary',
  },
});
