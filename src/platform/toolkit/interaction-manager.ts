/**
 * Tasks that wait for the end of movements, in the form in which phones offer them.
 */
import { afterInteractions } from '#/platform/interactions';

export const InteractionManager = { runAfterInteractions: afterInteractions };
