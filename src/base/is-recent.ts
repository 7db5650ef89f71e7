/**
 * Whether something is still good for use. An age below 0 comes from a wrong clock, and tells nothing: without this rule,
 * what was fetched with it would stay for years.
 */
export const isRecent = (age: number, lifetime: number): boolean => age >= 0 && age <= lifetime;
