/**
 * Requests with which people and the sandbox's pages control the backend. Each is a POST with JSON.
 */
import { renderSVG } from 'uqr';
import type { Backend } from '.';
import { Failure } from './failure';
import type { Json } from './json';
import type { SignRequest } from './sign-requests';

/** The values that people may change. */
const adjustable = ['termsVersion', 'swapNetworks', 'serviceFee'] as const;

export const tools: Record<string, (backend: Backend, body: Json) => object> = {
  '/sandbox/requests'(backend, { request_json, ...options }) {
    if (typeof request_json !== 'object' || request_json === null) throw new Failure(400, 'There is nothing to sign.');
    const { uuid, link } = backend.createRequest({ ...options, request_json: request_json as Json });
    return { uuid, link, code: renderSVG(link, { border: 0 }) };
  },

  '/sandbox/push'(backend, { uuid, opened }) {
    return { isDelivered: backend.push(backend.state.requests.get(String(uuid)), opened === true) };
  },

  // The body is, for example, {"call": "POST /ping", "delayMs": 3000, "times": 5}.
  '/sandbox/fail'(backend, failure) {
    backend.failNext(failure);
    return {};
  },

  '/sandbox/expire-tokens'(backend) {
    backend.expireTokens();
    return {};
  },

  '/sandbox/set'({ state }, values) {
    const known = adjustable.filter((name) => typeof values[name] === typeof state[name]);
    Object.assign(state, Object.fromEntries(known.map((name) => [name, values[name]])));
    return Object.fromEntries(adjustable.map((name) => [name, state[name]]));
  },
};

/** Tells what the wallet has done with a request so far. */
export function progressOf({ origins, reports, tx_type, submit = true }: SignRequest): {
  stage: string;
  result?: string;
} {
  const outcome = reports.find(({ dispatched }) => dispatched);
  if (reports.some(({ reject }) => reject)) return { stage: 'declined' };
  if (outcome) {
    const { result } = Object(outcome.dispatched);
    return result === 'tesSUCCESS' ? { stage: 'done' } : { stage: 'refused', result };
  }
  if (reports.length > 0) return { stage: submit && !tx_type ? 'signed' : 'done' };
  return { stage: origins.length > 0 ? 'opened' : 'waiting' };
}
