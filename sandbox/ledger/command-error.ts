/**
 * The errors of a node, with their published names, numbers and messages.
 */
const errors = {
  actMalformed: [35, 'Account malformed.'],
  actNotFound: [19, 'Account not found.'],
  amendmentBlocked: [14, 'Amendment blocked, need upgrade.'],
  entryNotFound: [21, 'Requested ledger entry not found.'],
  excessiveLgrRange: [78, 'Ledger range exceeds 1000.'],
  failedToForward: [90, 'Failed to forward request to p2p node'],
  invalidHotWallet: [undefined, undefined],
  invalidLgrRange: [79, 'Ledger range is invalid.'],
  invalidParams: [31, 'Invalid parameters.'],
  invalidTransaction: [undefined, undefined],
  lgrNotFound: [21, 'ledgerNotFound'],
  malformedRequest: [undefined, undefined],
  noClosed: [15, 'Closed ledger is unavailable.'],
  noCurrent: [16, 'Current ledger is unavailable.'],
  noNetwork: [17, 'Not synced to the network.'],
  noPathRequest: [51, 'No pathfinding request in progress.'],
  noPermission: [6, "You don't have permission for this command."],
  objectNotFound: [92, 'The requested object was not found.'],
  slowDown: [10, 'You are placing too much load on the server.'],
  tooBusy: [9, 'The server is too busy to help you now.'],
  txnNotFound: [29, 'Transaction not found.'],
  unknownCmd: [32, 'Unknown method.'],
} as const satisfies Record<string, readonly [code: number | undefined, message: string | undefined]>;

export type ErrorName = keyof typeof errors;

export class CommandError extends Error {
  readonly reply: Record<string, unknown>;

  constructor(error: ErrorName, details: Record<string, unknown> = {}) {
    const [error_code, error_message] = errors[error];
    super(error_message ?? error);
    this.reply = { error, error_code, error_message, ...details };
  }

  /** The short form that some servers use. */
  get terse(): Record<string, unknown> {
    const { error_code, error_message, ...told } = this.reply;
    return told;
  }
}
