/**
 * The session log: the latest entries of all modules, in memory only. Failures can also go to the crash reporter, and
 * events to analytics.
 */
import { Analytics } from '#/platform/modules/analytics';
import { CrashReporter } from '#/platform/modules/crash-reporter';
import { ErrorMessages } from './constants/error-messages';

type LogLevel = 'debug' | 'warn' | 'error';

export interface LogEntry {
  /** Local time of day, "HH:mm:ss.SSS". */
  timestamp: string;
  level: LogLevel;
  message: string;
  data: unknown;
}

interface Logger {
  debug(message: string, data?: unknown): void;
  warn(message: string, data?: unknown): void;
  error(message: string, data?: unknown): void;
}

/** Analytics events that the app sends by name. */
export const LogEvents = {
  EncryptionMigrationSuccess: 'encryption_migration_success',
  EncryptionMigrationException: 'encryption_migration_exception',
} as const;
export type LogEvents = (typeof LogEvents)[keyof typeof LogEvents];

const MAX_LOG_SIZE = 500;

let entries: LogEntry[] = [];

function timeOfDay(): string {
  const now = new Date();
  const two = (value: number) => String(value).padStart(2, '0');
  const milliseconds = String(now.getMilliseconds()).padStart(3, '0');
  return `${two(now.getHours())}:${two(now.getMinutes())}:${two(now.getSeconds())}.${milliseconds}`;
}

function add(level: LogLevel, message: string, data?: unknown): void {
  const shown = data instanceof Error ? normalizeError(data) : data;
  entries.push({ timestamp: timeOfDay(), level, message, data: shown || '' });
  if (entries.length > MAX_LOG_SIZE) entries.shift();
}

/** Returns a text for any kind of failure. The text is never empty. */
function normalizeError(failure: unknown): string {
  return String(messageOf(failure) || ErrorMessages.default);
}

function messageOf(failure: unknown): unknown {
  if (typeof failure !== 'object' || failure === null) return typeof failure === 'string' ? failure : '';
  if ('error' in failure) {
    const { error } = failure;
    if (typeof error === 'object' && error !== null && 'message' in error && typeof error.message === 'string') {
      return error.message;
    }
  }
  if ('message' in failure) return failure.message;
  // A plain object has no text of its own, only "[object Object]".
  return failure.toString === Object.prototype.toString ? '' : failure.toString?.();
}

export const LoggerService = {
  MAX_LOG_SIZE,

  /** `_tag` names the module that writes the entries. The log doesn't show it. */
  createLogger(_tag: string): Logger {
    return {
      debug: (message, data) => add('debug', message, data),
      warn: (message, data) => add('warn', message, data),
      error: (message, data) => add('error', message, data),
    };
  },

  recordError: (message: string, failure: unknown): void => add('error', message, normalizeError(failure)),

  /** Reports a failure to the crash reporter, not to the session log. */
  logError(message?: string, failure?: unknown): void {
    if (message) CrashReporter.log(message);
    if (failure) CrashReporter.recordError(failure);
  },

  logEvent: (name: LogEvents, parameters?: Record<string, unknown>): void => Analytics.logEvent(name, parameters),

  normalizeError,

  /** Returns the entries, the oldest first. */
  getLogs: (): readonly LogEntry[] => [...entries],

  clearLogs(): void {
    entries = [];
  },
};
