/**
 * Reads values from outside, such as the answer of a node. Nothing is known about their types.
 */
import { isRecord } from '#/platform/is-record';

export { isRecord };

/** Returns an empty object for any other value, so that a missing part of an answer reads like a missing member. */
export function recordOf(value: unknown): Record<string, unknown> {
  return isRecord(value) ? value : {};
}

export function recordsOf(value: unknown): Record<string, unknown>[] {
  return Array.isArray(value) ? value.map(recordOf) : [];
}

/** Reads a text that comes as JSON. Returns an empty object for anything but a JSON object. */
export function parseRecord(json: string): Record<string, unknown> {
  try {
    return recordOf(JSON.parse(json));
  } catch {
    return {};
  }
}

export function textOf(value: unknown): string | undefined {
  return typeof value === 'string' ? value : undefined;
}

/** Some nodes send numbers as text. */
export function numberOf(value: unknown): number | undefined {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined;
}
