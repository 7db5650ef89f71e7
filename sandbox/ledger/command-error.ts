/**
 * Why a node can't do what it is asked, with the published names, numbers and words.
 */
const errors = {
  actMalformed: [35, 'Account malformed.'],
  actNotFound: [19, 'Account not found.'],
  entryNotFound: [21, 'Requested ledger entry not found.'],
  excessiveLgrRange: [78, 'Ledger range exceeds 1000.'],
  invalidLgrRange: [79, 'Ledger range is invalid.'],
  invalidParams: [31, 'Invalid parameters.'],
  invalidTransaction: [undefined, undefined],
  lgrNotFound: [21, 'ledgerNotFound'],
  noPathRequest: [51, 'No pathfinding request in progress.'],
  objectNotFound: [92, 'The requested object was not found.'],
  txnNotFound: [29, 'Transaction not found.'],
  unknownCmd: [32, 'Unknown method.'],
} as const satisfies Record<string, readonly [code: number | undefined, message: string | undefined]>;

export class CommandError extends Error {
  readonly reply: Record<string, unknown>;

  constructor(error: keyof typeof errors, details: Record<string, unknown> = {}) {
    const [error_code, error_message] = errors[error];
    super(error_message ?? error);
    this.reply = { error, error_code, error_message, ...details };
  }
}
