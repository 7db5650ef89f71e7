/**
 * A value that can't be written or read. Whoever meets it knows nothing of fields: where these are walked, the name of the
 * one that it is about is added.
 */
export class ValueError extends Error {}
