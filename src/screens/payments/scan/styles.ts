/*
 * Lays out the scanner as a page that fills the screen, a centred square frame and parts that
 * float above the picture. A mark in a corner of the frame needs two styles together: `corner`
 * gives the size and colour, and one of the four named after a corner gives the position, two
 * borders and the rounding. The tip, the messages and the footer are positioned absolutely, so
 * they take no room from the camera.
 */
import { AppFonts, AppSizes, StyleService } from '#/app/theme';

/**
 * Two corner marks take 84 of these 260, which leaves a gap of 176 on each side.
 */
export const frameSize = 260;
/**
 * Has to be more than the radius of 30. With 42, each arm goes on straight for 12 after the curve.
 */
const cornerSize = 42;

/** The scanner is dark in every theme, like the picture of the camera. */
export const styles = StyleService.create({
  page: { flex: 1, backgroundColor: '$black' },
  camera: { flex: 1, alignItems: 'center', justifyContent: 'center' },
  frame: { width: frameSize, height: frameSize },
  corner: { position: 'absolute', width: cornerSize, height: cornerSize, borderColor: '$white' },
  topLeft: { top: 0, left: 0, borderTopWidth: 4, borderLeftWidth: 4, borderTopLeftRadius: 30 },
  topRight: { top: 0, right: 0, borderTopWidth: 4, borderRightWidth: 4, borderTopRightRadius: 30 },
  bottomLeft: { bottom: 0, left: 0, borderBottomWidth: 4, borderLeftWidth: 4, borderBottomLeftRadius: 30 },
  bottomRight: { bottom: 0, right: 0, borderBottomWidth: 4, borderRightWidth: 4, borderBottomRightRadius: 30 },
  tip: {
    position: 'absolute',
    top: '20%',
    fontFamily: AppFonts.base.familyBold,
    fontSize: AppFonts.p.size,
    color: '$white',
    textAlign: 'center',
  },
  failure: {
    position: 'absolute',
    top: AppSizes.padding,
    maxWidth: 350,
    padding: AppSizes.paddingSml,
    borderRadius: 16,
    backgroundColor: '#181a21',
    fontFamily: AppFonts.base.familyBold,
    fontSize: AppFonts.p.size,
    color: '$white',
    textAlign: 'center',
  },
  restart: {
    position: 'absolute',
    top: AppSizes.padding,
    left: AppSizes.paddingSml,
    right: AppSizes.paddingSml,
    borderRadius: 16,
    backgroundColor: '$background',
  },
  footer: { position: 'absolute', left: 0, right: 0, bottom: 0, gap: 10, padding: AppSizes.paddingSml },
  closeButton: { backgroundColor: '#181a21' },
  closeText: { color: '$white' },
  closeIcon: { tintColor: '$white' },
  waiting: { position: 'absolute', top: '45%', alignSelf: 'center' },
  refused: {
    alignItems: 'center',
    justifyContent: 'center',
    gap: 20,
    padding: AppSizes.paddingSml,
    // The footer covers this part.
    paddingBottom: AppSizes.scale(160),
  },
});
