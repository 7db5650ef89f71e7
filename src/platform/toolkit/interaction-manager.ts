/**
 * `InteractionManager` with the same interface as on phones. It runs tasks when all movements have ended.
 */
import { afterInteractions } from '#/platform/interactions';

export const InteractionManager = { runAfterInteractions: afterInteractions };
