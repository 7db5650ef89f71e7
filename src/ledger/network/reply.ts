/**
 * What a ledger node answers, and the few questions by which its members are read: nothing of it is known before.
 */
import type { Message } from '#/platform/ledger-client';

/** The node's result as it came. One with an `error` is an answer too. */
export interface Reply {
  /** The one of the request. */
  id: unknown;
  /** The ledger's number for the network that answered. */
  __networkId: number;
  error?: unknown;
  [member: string]: unknown;
}

/** No record reads as an empty one, so that a missing part of an answer is a missing member. */
export function recordOf(value: unknown): Message {
  return typeof value === 'object' && value !== null && !Array.isArray(value) ? (value as Message) : {};
}

export function recordsOf(value: unknown): Message[] {
  return Array.isArray(value) ? value.map(recordOf) : [];
}

export function textOf(value: unknown): string | undefined {
  return typeof value === 'string' ? value : undefined;
}

/** Some nodes write numbers as texts. */
export function numberOf(value: unknown): number | undefined {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value;
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined;
}

/** The node's word for what went wrong. */
export function errorOf({ error }: Reply): string | undefined {
  return error === undefined ? undefined : (textOf(error) ?? 'unknown error type');
}
