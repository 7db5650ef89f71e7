/**
 * Objects from outside. They are told apart by the members that they have. A member whose value is `undefined` counts
 * as missing.
 */
export type Members = Record<string, unknown>;

export function hasExactly<Name extends string>(value: unknown, names: Name[]): value is Record<Name, unknown> {
  if (typeof value !== 'object' || value === null) return false;
  const members = value as Members;
  const present = Object.keys(members).filter((name) => members[name] !== undefined);
  return present.length === names.length && names.every((name) => present.includes(name));
}
