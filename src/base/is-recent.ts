/**
 * Tells whether a stored value is still new enough. If its age is negative, the clock was wrong when it was stored, so
 * it isn't used: it might otherwise stay for years.
 */
export const isRecent = (age: number, lifetime: number): boolean => age >= 0 && age <= lifetime;
