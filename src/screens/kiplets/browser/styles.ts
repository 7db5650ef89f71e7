import { AppSizes, StyleService } from '#/app/theme';

const { paddingSml, paddingExtraSml, scale } = AppSizes;

export const styles = StyleService.create({
  page: { flex: 1, backgroundColor: '$background' },
  content: { flex: 1, overflow: 'hidden', backgroundColor: '$background' },
  // Leaves room for a keyboard that covers the page, because it could hide text fields. The style types don't know
  // values of browsers, such as `env()`.
  webView: { backgroundColor: '$background', marginBottom: 'env(keyboard-inset-height, 0px)' as '0%' },

  header: { paddingHorizontal: paddingSml, borderBottomWidth: 1, borderBottomColor: '$transparentContrast' },
  bar: { flexDirection: 'row', alignItems: 'center', gap: paddingExtraSml, height: scale(54) },
  more: { gap: 8, paddingHorizontal: 12 },
  dots: { flexDirection: 'row', gap: 4 },
  dot: { width: 4, height: 4, borderRadius: 2, backgroundColor: '$textPrimary' },
  close: { width: scale(33), paddingHorizontal: 0 },

  window: { overflow: 'hidden', justifyContent: 'flex-end' },
  panel: { justifyContent: 'space-between', paddingBottom: 15 },
  panelButtons: { flexDirection: 'row', gap: paddingExtraSml },
  about: { flex: 3, paddingHorizontal: 5 },
  network: { flex: 4 },

  cover: { position: 'absolute', inset: 0, backgroundColor: '$background' },
  state: {
    position: 'absolute',
    inset: 0,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 20,
    padding: paddingSml,
    backgroundColor: '$background',
  },
  icon: { backgroundColor: '$transparent' },
  slowIcon: { opacity: 0.2 },
  quiet: { color: '$textSecondary' },
  notice: { alignItems: 'center', gap: paddingExtraSml, padding: paddingSml },
  // The arrow points at the button that opens the panel, not at the close button.
  arrow: { alignSelf: 'flex-end', marginRight: 65, width: 60, height: 60, tintColor: '$silver', resizeMode: 'contain' },
});
