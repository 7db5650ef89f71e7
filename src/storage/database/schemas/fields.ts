/**
 * Field declarations that many records use.
 */
export const optionalString = { type: 'string', optional: true } as const;
export const optionalInt = { type: 'int', optional: true } as const;
/**
 * The default is a function, so that the time is read when it is called and not once when the
 * module loads.
 */
export const now = { type: 'date', default: () => new Date() } as const;
/**
 * Gives 1 January 1970, which is older than any real update. The migration of `v18` calls this
 * default directly.
 */
export const epoch = { type: 'date', default: () => new Date(0) } as const;

export const bool = (initially: boolean) => ({ type: 'bool', default: initially }) as const;
export const int = (initially: number) => ({ type: 'int', default: initially }) as const;
export const double = (initially: number) => ({ type: 'double', default: initially }) as const;
export const string = (initially: string) => ({ type: 'string', default: initially }) as const;

/**
 * A link to one record is optional, so code that follows it has to expect an empty value.
 */
export const link = (objectType: string) => ({ type: 'object', objectType, optional: true }) as const;
export const list = (objectType: string) => ({ type: 'list', objectType }) as const;
/**
 * The reverse of a list or link: `property` names the field of `objectType` that points here.
 */
export const linksFrom = (objectType: string, property: string) =>
  ({ type: 'linkingObjects', objectType, property }) as const;
