/**
 * Writes the entries of the session log as text.
 */
import type { LogEntry } from '#/base/logger';

/** Returns "" for an entry without data. */
export function normalizeLog(data: unknown): string {
  if (data === '') return '';
  try {
    return JSON.stringify(data) ?? String(data);
  } catch {
    return String(data);
  }
}

export const textOfLog = (entries: readonly LogEntry[]): string =>
  entries.map(({ timestamp, message, data }) => `[${timestamp}] ${message} ${normalizeLog(data)}`).join('\n');
