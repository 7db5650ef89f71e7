/**
 * Merges records of options.
 */
import { isRecord } from '#/platform/is-record';
import type { Options } from './types';

function merge(lower: Record<string, unknown>, upper: Record<string, unknown>): Record<string, unknown> {
  const merged = { ...lower };
  for (const [key, value] of Object.entries(upper)) {
    const below = merged[key];
    if (value !== undefined) merged[key] = isRecord(value) && isRecord(below) ? merge(below, value) : value;
  }
  return merged;
}

/** Merges the records value by value. A later record wins over an earlier one. */
export const mergeOptions = (...records: (Options | undefined)[]): Options =>
  records.reduce<Record<string, unknown>>((merged, record) => merge(merged, { ...record }), {});
