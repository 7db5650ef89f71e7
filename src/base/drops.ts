/** A drop is the smallest amount of a network's native asset. */
export const DROPS_PER_UNIT = 1_000_000;
