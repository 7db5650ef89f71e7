/**
 * An error that the backend sends as `{ error: { code, reference } }`.
 */
export class Failure extends Error {
  constructor(
    readonly code: number,
    message: string,
    readonly status = code >= 400 && code < 600 ? code : 400,
  ) {
    super(message);
  }
}
