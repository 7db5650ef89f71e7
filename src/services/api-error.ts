/**
 * An error of the backend: it has refused a call, or its answer can't be used.
 */
export class ApiError extends Error {
  override readonly name = 'ApiError';
  /** The backend's own error code, or -1 without one. */
  readonly code: number;

  constructor(
    message: string,
    code?: number,
    /** The text with which the backend's maker can find this failure. */
    readonly reference?: string,
    /** The HTTP status. */
    readonly status?: number,
  ) {
    super(message);
    this.code = code || -1;
  }
}
