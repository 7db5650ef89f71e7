/**
 * Reads from the metadata of a validated transaction what it has done: who received and paid what, and what happened to
 * offers, tickets and hooks. Nodes leave members out, so a missing one means "no change" and is never an error.
 */
import { DROPS_PER_UNIT } from '#/base/drops';
import { numberOf, recordOf, recordsOf, textOf } from '#/base/unknown';
import { BigNumber, parseDecimal } from '#/platform/decimal';
import type { Json } from './fields';
import { getNativeAsset, TOKEN_DIGITS } from './monetary';
import type { OfferStatus, OperationActions } from './types';

export const DiffType = {
  CreatedNode: 'CreatedNode',
  ModifiedNode: 'ModifiedNode',
  DeletedNode: 'DeletedNode',
} as const;
export type DiffType = keyof typeof DiffType;

/** A change of one ledger entry. */
export interface AffectedNode {
  diffType: DiffType;
  LedgerEntryType?: unknown;
  LedgerIndex?: unknown;
  /** The members after the transaction. */
  fields: Json;
  /** The former values of the members that have changed. */
  PreviousFields: Json;
}

export interface BalanceRecord {
  currency: string;
  /** The other account of the trust line. */
  issuer?: string;
  /** Without a sign, in native units or tokens. */
  value: string;
  action: OperationActions;
}

export interface OwnerCountChange {
  address: string;
  value: number;
  action: OperationActions;
}

interface Quantity {
  address: string;
  currency: string;
  issuer?: string;
  change: BigNumber;
}

const ZERO = new BigNumber(0);

export class Meta {
  readonly nodes: AffectedNode[];
  readonly hookExecutions: Json[];

  constructor(metadata: Json | undefined) {
    this.nodes = recordsOf(metadata?.AffectedNodes).flatMap(readNode);
    this.hookExecutions = recordsOf(metadata?.HookExecutions).flatMap(({ HookExecution }) =>
      HookExecution ? [recordOf(HookExecution)] : [],
    );
  }

  parseBalanceChanges(): Record<string, BalanceRecord[]> {
    const byAddress = groupBy(
      this.nodes.flatMap((node) => quantitiesOf(node)),
      ({ address }) => address,
    );
    return Object.fromEntries([...byAddress].map(([address, quantities]) => [address, sumUp(quantities)]));
  }

  /** `true` if something has changed that belongs to the address or names it. */
  touches(address: string): boolean {
    return this.nodes.some((node) => concerns(node, address) || Object.values(node.fields).includes(address));
  }

  /** `true` if a trust line of the address has changed. It doesn't matter which side opened it. */
  hasTouchedLineOf(address: string): boolean {
    return this.nodes.some(
      ({ LedgerEntryType, fields }) =>
        LedgerEntryType === 'RippleState' &&
        // If the members are missing, the trust line may belong to anybody.
        [fields.HighLimit, fields.LowLimit].some((limit) => [undefined, address].includes(issuerOf(limit))),
    );
  }

  /** `true` if NFTs or URI tokens may have changed or moved. Transactions of many types can do that. */
  hasTouchedNFTs(): boolean {
    return this.nodes.some(
      ({ LedgerEntryType }) => LedgerEntryType === 'NFTokenPage' || LedgerEntryType === 'URIToken',
    );
  }

  /**
   * The changes of one address. `refund` is a number of drops that it has paid but that doesn't count as a change, such
   * as the fee.
   */
  parseBalanceChangesOf(address: string, refund: BigNumber = ZERO): BalanceRecord[] {
    const quantities = this.nodes.flatMap((node) =>
      concerns(node, address) ? quantitiesOf(node, refund).filter((quantity) => quantity.address === address) : [],
    );
    return sumUp(quantities);
  }

  /**
   * Returns how much of a multi-purpose token a holder has paid or received, without a sign. `undefined` if the metadata
   * doesn't tell it, as for the issuer. Only for transactions that move tokens.
   */
  parseTokensMoved(holder: string, id: string): string | undefined {
    const token = this.nodes.find(
      ({ LedgerEntryType, fields }) =>
        LedgerEntryType === 'MPToken' && fields.Account === holder && fields.MPTokenIssuanceID === id,
    );
    // A balance of 0 is left out, before and after the transaction.
    const balanceIn = (members?: Json) => parseDecimal(members?.MPTAmount) ?? ZERO;
    const change = balanceIn(token?.fields).minus(balanceIn(token?.PreviousFields));
    return change.isZero() ? undefined : change.abs().toFixed();
  }

  parseOwnerCountChanges(): OwnerCountChange[] {
    return this.nodes.flatMap(({ diffType, LedgerEntryType, fields, PreviousFields }) => {
      if (diffType !== 'ModifiedNode' || LedgerEntryType !== 'AccountRoot') return [];
      const [after, before] = [numberOf(fields.OwnerCount), numberOf(PreviousFields.OwnerCount)];
      if (after === undefined || before === undefined) return [];
      const action = after < before ? 'DEC' : 'INC';
      return [{ address: String(fields.Account), value: Math.abs(after - before), action }];
    });
  }

  parseOfferStatus({ diffType, PreviousFields }: AffectedNode): OfferStatus {
    if (diffType === 'CreatedNode') return 'CREATED';
    if (diffType === 'ModifiedNode') return 'PARTIALLY_FILLED';
    return 'TakerPays' in PreviousFields ? 'FILLED' : 'CANCELLED';
  }

  /** `true` if only tokens have moved that the address itself has issued. */
  hasOnlyIssued(address: string): boolean {
    return this.nodes
      .filter((node) => node.LedgerEntryType === 'RippleState' && concerns(node, address))
      .every(({ fields, PreviousFields }) => {
        // The ledger stores the balance from the low account's side.
        const isLow = issuerOf(fields.LowLimit) === address;
        return [fields, PreviousFields].every(({ Balance }) => {
          const balance = decimalOf(Balance) ?? ZERO;
          return isLow ? balance.lte(0) : balance.gte(0);
        });
      });
  }

  /**
   * An offer that was filled at once never becomes a ledger entry. In that case, the owner's trust lines show what has
   * happened.
   */
  parseOfferStatusChange(owner: string, offerIndex: string): OfferStatus {
    const offer = this.nodes.find((node) => node.LedgerEntryType === 'Offer' && node.LedgerIndex === offerIndex);
    const status = offer ? this.parseOfferStatus(offer) : 'UNKNOWN';
    if (status !== 'CREATED' && status !== 'UNKNOWN') return status;
    const hasTraded = this.nodes.some(
      (node) => node.LedgerEntryType === 'RippleState' && concerns(node, owner) && !changeOf(node).isZero(),
    );
    if (status === 'CREATED') return hasTraded ? 'PARTIALLY_FILLED' : 'CREATED';
    return hasTraded ? 'FILLED' : 'KILLED';
  }

  parseTicketSequences(): number[] {
    return this.nodes
      .filter(({ diffType, LedgerEntryType }) => diffType === 'CreatedNode' && LedgerEntryType === 'Ticket')
      .map(({ fields }) => numberOf(fields.TicketSequence))
      .filter((sequence) => sequence !== undefined);
  }

  parseHookExecutions(): Json[] {
    return this.hookExecutions;
  }

  /** The account of the pool that the transaction has used. */
  parseAMMAccountID(): string | undefined {
    const pool = this.nodes.find(({ LedgerEntryType }) => LedgerEntryType === 'AMM');
    const account = pool?.diffType === 'DeletedNode' ? undefined : pool?.fields.Account;
    return typeof account === 'string' ? account : undefined;
  }

  /** Returns a copy of the deleted entry of this type, in its last state. */
  deletedEntry(type: string): Json | undefined {
    const node = this.nodes.find((each) => each.diffType === 'DeletedNode' && each.LedgerEntryType === type);
    return node && structuredClone(node.fields);
  }
}

function readNode(entry: Json): AffectedNode[] {
  const [wrapped] = Object.entries(entry);
  if (!wrapped || !Object.hasOwn(DiffType, wrapped[0])) return [];
  const { LedgerEntryType, LedgerIndex, NewFields, FinalFields, PreviousFields } = recordOf(wrapped[1]);
  return [
    {
      diffType: wrapped[0] as DiffType,
      LedgerEntryType,
      LedgerIndex,
      fields: recordOf(NewFields ?? FinalFields),
      PreviousFields: recordOf(PreviousFields),
    },
  ];
}

/** `true` if the entry belongs to the address, or is one of its trust lines. */
function concerns({ fields }: AffectedNode, address: string): boolean {
  return fields.Account === address || issuerOf(fields.HighLimit) === address || issuerOf(fields.LowLimit) === address;
}

const issuerOf = (limit: unknown) => textOf(recordOf(limit).issuer);

function quantitiesOf(node: AffectedNode, refund = ZERO): Quantity[] {
  const { LedgerEntryType, fields } = node;
  if (LedgerEntryType === 'AccountRoot' && typeof fields.Account === 'string') {
    const change = changeOf(node).plus(refund);
    if (change.isZero()) return [];
    return [{ address: fields.Account, currency: getNativeAsset(), change: change.dividedBy(DROPS_PER_UNIT) }];
  }
  if (LedgerEntryType !== 'RippleState') return [];
  const [low, high] = [issuerOf(fields.LowLimit), issuerOf(fields.HighLimit)];
  const { currency } = recordOf(fields.Balance);
  const change = changeOf(node);
  if (change.isZero() || typeof low !== 'string' || typeof high !== 'string' || typeof currency !== 'string') return [];
  // The ledger stores the balance from the low account's side.
  return [
    { address: low, issuer: high, currency, change },
    { address: high, issuer: low, currency, change: change.negated() },
  ];
}

function changeOf({ diffType, LedgerEntryType, fields, PreviousFields }: AffectedNode): BigNumber {
  const after = decimalOf(fields.Balance);
  const before = diffType === 'CreatedNode' ? ZERO : decimalOf(PreviousFields.Balance);
  if (!after || !before) return ZERO;
  return LedgerEntryType === 'RippleState' ? tokensBetween(before, after) : after.minus(before);
}

/**
 * A token amount has 16 digits, so a large balance loses the last digits of a small payment: 0.123456789012345 tokens
 * on top of 25,000,000 arrive as a little less. Of all amounts that may have moved, this returns the roundest, because
 * it is the most likely one.
 */
function tokensBetween(before: BigNumber, after: BigNumber): BigNumber {
  const change = after.minus(before);
  const [smaller, larger] = after.abs().gt(before.abs()) ? [before, after] : [after, before];
  const places = TOKEN_DIGITS - 1 - (larger.e ?? 0);
  const known = places - 1 + (change.e ?? 0);
  if (smaller.isZero() || (smaller.dp() ?? 0) <= places || known < 1) return change;
  const round = change.precision(known, BigNumber.ROUND_HALF_UP);
  const doubt = new BigNumber(10).pow(1 - places);
  return round.minus(change).abs().lt(doubt) ? round : change;
}

const decimalOf = (balance: unknown) =>
  parseDecimal(typeof balance === 'object' && balance !== null ? (balance as Json).value : balance);

/** Returns one record for each currency and direction. */
function sumUp(quantities: Quantity[]): BalanceRecord[] {
  const groups = groupBy(quantities, ({ currency, change }) => `${change.isNegative()} ${currency}`);
  return [...groups.values()].flatMap(([first, ...others]) => {
    if (!first) return [];
    const sum = others.reduce((total, { change }) => total.plus(change), first.change);
    const rounded = sum.decimalPlaces(8, BigNumber.ROUND_HALF_UP);
    return [
      {
        currency: first.currency,
        ...(first.issuer !== undefined && { issuer: first.issuer }),
        // Rounding must not turn a small amount into 0.
        value: (rounded.isZero() ? sum : rounded).abs().toFixed(),
        action: sum.isNegative() ? 'DEC' : 'INC',
      },
    ];
  });
}

function groupBy<Item>(items: Item[], keyOf: (item: Item) => string): Map<string, Item[]> {
  const groups = new Map<string, Item[]>();
  for (const item of items) {
    const group = groups.get(keyOf(item));
    if (group) group.push(item);
    else groups.set(keyOf(item), [item]);
  }
  return groups;
}
