/** Tells whether people have asked their system to reduce motion. Nothing moves by itself then. */
export const wantsLessMotion = (): boolean => matchMedia('(prefers-reduced-motion: reduce)').matches;
