/**
 * Compares what we measure with a yardstick of the same run: a ratio means the same on every machine.
 */
export interface Result {
  name: string;
  ratio: number;
  /** What the ratio is meant to stay below. */
  aim?: number;
}

const rounds = 20;

/** Both sides take turns, and the fastest round of each counts: that one was disturbed least. */
export function compare(
  name: string,
  run: () => unknown,
  yardstick: () => unknown,
  calls: number,
  aim?: number,
): Result {
  const best = [Number.POSITIVE_INFINITY, Number.POSITIVE_INFINITY];
  for (let round = 0; round < rounds; round++) {
    [run, yardstick].forEach((side, index) => {
      const start = performance.now();
      for (let call = 0; call < calls; call++) side();
      best[index] = Math.min(best[index] ?? 0, performance.now() - start);
    });
  }
  return { name, ratio: (best[0] ?? 0) / (best[1] ?? 1), aim };
}

export function print({ name, ratio, aim }: Result): void {
  const verdict = aim === undefined ? '' : ` (aim: under ${aim})`;
  console.log(`${name}: ${ratio.toFixed(2)}${verdict}`);
}
