/*
 * Holds the looks of the avatar's frame, picture, placeholder and badge. The component layers them
 * in arrays where later entries win, so `named` must follow the frame to clear its ground and
 * border.
 */
import { StyleService } from '#/app/theme';

export const styles = StyleService.create({
  container: { borderRadius: 11, backgroundColor: '$tint', alignItems: 'center', justifyContent: 'center' },
  containerOnTint: { backgroundColor: '$lightGrey' },
  /** The initials have a ground of their own. */
  named: { backgroundColor: '$transparent', borderWidth: 0 },
  placeholder: { backgroundColor: '$grey' },
  image: { borderRadius: 11 },
  border: { borderColor: '$lightGrey', borderWidth: 1 },
  badgeContainer: { position: 'absolute' },
  badgeContainerText: {
    position: 'absolute',
    backgroundColor: '$blue',
    borderWidth: 2.5,
    borderColor: '$background',
  },
  badge: { tintColor: '$white' },
  badgeLabel: { position: 'absolute', width: 1, height: 1, overflow: 'hidden', opacity: 0 },
});
