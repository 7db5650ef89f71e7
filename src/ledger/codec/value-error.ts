/**
 * Thrown for a value that can't be read or written. The code that throws it doesn't know the field; the code that goes
 * through the fields adds the field's name.
 */
export class ValueError extends Error {}
