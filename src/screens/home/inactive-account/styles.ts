/*
 * Spaces the cards and their contents with gaps instead of margins on children.
 */
import { StyleService } from '#/app/theme';

export const styles = StyleService.create({
  content: { gap: 15, paddingBottom: 20 },
  card: { gap: 10 },
  heading: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  text: { color: '$textSecondary' },
});
