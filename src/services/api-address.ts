/**
 * Builds the address of a backend call. Parameters first fill the places in the path. The others become the query.
 */
export type Parameters = Record<string, unknown> | string | number;

export function addressOf(base: string, path: string, parameters?: Parameters): string {
  if (typeof parameters === 'string' || typeof parameters === 'number') return `${base}${path}/${segment(parameters)}`;
  if (typeof parameters !== 'object' || parameters === null) return base + path;

  const rest = new Map(Object.entries(parameters));
  const filled = path.replace(/\{(\w+)\}/g, (place, name: string) => {
    if (!Object.hasOwn(parameters, name)) return place;
    rest.delete(name);
    return segment(parameters[name]);
  });
  const { id } = parameters;
  const isSegment = rest.has('id') && (typeof id === 'string' || typeof id === 'number');
  if (isSegment) rest.delete('id');
  const query = rest.size > 0 ? `?${writeQuery(Object.fromEntries(rest))}` : '';
  return `${base}${filled}${isSegment ? `/${segment(id)}` : ''}${query}`;
}

/** Writes `{ a: { b: 1 } }` as `a[b]=1`, and escapes everything except letters and digits. */
export function writeQuery(values: object, prefix = ''): string {
  return Object.entries(values)
    .map(([key, value]) => {
      const name = prefix ? `${prefix}[${key}]` : key;
      if (typeof value === 'object' && value !== null) return writeQuery(value, name);
      return `${encodeURIComponent(name)}=${encodeURIComponent(String(value))}`;
    })
    .join('&');
}

/**
 * Returns the value as one segment of a path. People type, scan and link handles and currency codes, so they may
 * contain anything.
 */
function segment(value: unknown): string {
  const text = String(value);
  // Servers follow these two even when they are escaped, and would answer a different call.
  if (text === '.' || text === '..') throw new Error('This value cannot be part of an address.');
  return encodeURIComponent(text).replace(/%(24|26|2B|2C|3B|3A|3D|40)/g, decodeURIComponent);
}
