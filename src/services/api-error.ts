/**
 * A refusal or failure of the backend.
 */
export class ApiError extends Error {
  override readonly name = 'ApiError';
  /** The backend's code, or -1 when it gave none. */
  readonly code: number;

  constructor(
    message: string,
    code?: number,
    /** By which the backend's maker finds the failure. */
    readonly reference?: string,
    /** Of the HTTP answer. */
    readonly status?: number,
  ) {
    super(message);
    this.code = code || -1;
  }
}
