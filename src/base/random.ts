/**
 * Random ids.
 */

/** Returns a UUID of version 4. */
export const randomUUID = (): string => crypto.randomUUID();
