/**
 * Converts flags to their names. Names that aren't built in come from the present network's definitions. If money or keys
 * depend on a flag, test its published number instead.
 */
import { term } from '#/base/foreign-text';
import { DEFAULT_DEFINITIONS } from '#/ledger/codec/definitions';
import { NetworkService } from '#/ledger/network/network-service';
import { LedgerEntryFlags } from './ledger-entry-flags';
import { getNativeAsset } from './monetary';
import { TransactionTypes } from './types';

type Table = Record<string, number>;
type NamedFlags = Record<string, boolean>;

export const InnerObjectTypes = { Remark: 'Remark' } as const;

const innerFlags: Record<string, Table> = { Remark: { tfImmutable: 1 } };

/** Flags that aren't built in, and that not every node sends. */
const laterFlags: Record<string, Table> = { MPTokenIssuanceSet: { tfMPTLock: 1, tfMPTUnlock: 2 } };

export class FlagParser {
  constructor(
    readonly type: string,
    /** For `getIndices()`, this is an index. */
    public bitFlags?: number,
  ) {}

  get(): NamedFlags {
    return named(this.flags, this.bitFlags);
  }

  set(flags: NamedFlags): number {
    this.bitFlags = this.bitsOf(flags, this.flags);
    return this.bitFlags;
  }

  getInnerFlags(): NamedFlags {
    return named(own(innerFlags, this.type), this.bitFlags);
  }

  setInnerFlags(flags: NamedFlags): number {
    this.bitFlags = this.bitsOf(flags, own(innerFlags, this.type));
    return this.bitFlags;
  }

  /** Returns the name of an account setting. Those have an index instead of a flag. */
  getIndices(): string {
    const { indices } = this;
    return Object.keys(indices).find((name) => indices[name] === this.bitFlags) ?? '';
  }

  setIndices(name: string): number {
    const index = own(this.indices, name);
    if (index === undefined) throw new Error(`flag indices ${term(name)} not found!`);
    return index;
  }

  private get flags(): Table | undefined {
    const entryFlags = own<Table>(LedgerEntryFlags, this.type);
    if (entryFlags) return entryFlags;
    if (!Object.hasOwn(TransactionTypes, this.type)) return undefined;
    const theirs = own(NetworkService.getNetworkDefinitions().transactionFlags, this.type);
    const ours = own(DEFAULT_DEFINITIONS.transactionFlags, this.type) ?? own(laterFlags, this.type);
    return theirs || ours ? joined(ours, theirs) : undefined;
  }

  private get indices(): Table {
    const theirs = own(NetworkService.getNetworkDefinitions().transactionFlagsIndices, this.type);
    const ours = own(DEFAULT_DEFINITIONS.transactionFlagsIndices, this.type) ?? {};
    const { asfAllowTrustLineClawback: _, ...common } = ours;
    // On Xahau, the number of this setting belongs to another one, which only the node can name.
    return joined(theirs && getNativeAsset() === 'XAH' ? common : ours, theirs);
  }

  private bitsOf(flags: NamedFlags, table: Table | undefined): number {
    if (!table) throw new Error(`type ${term(this.type)} doesn't not support setting flags!`);
    return Object.entries(flags).reduce((bits, [name, isSet]) => {
      const bit = own(table, name);
      if (bit === undefined) throw new Error(`flag ${term(name)} does not exist in flags list!`);
      return isSet ? (bits | bit) >>> 0 : bits;
    }, 0);
  }
}

/** Adds what only the node knows. It can't rename a flag that is built in: a harmful one could look harmless. */
function joined(ours: Table = {}, theirs: Table = {}): Table {
  const codes = Object.values(ours);
  const later = Object.entries(theirs).filter(([name, code]) => !Object.hasOwn(ours, name) && !codes.includes(code));
  return { ...ours, ...Object.fromEntries(later) };
}

/** Returns all names of the table, or none if the type has no flags. */
function named(table: Table | undefined, bits: number | undefined): NamedFlags {
  if (!table || bits === undefined) return {};
  return Object.fromEntries(Object.entries(table).map(([name, bit]) => [name, (bits & bit) !== 0]));
}

function own<Value>(table: Record<string, Value> | undefined, name: string): Value | undefined {
  return table && Object.hasOwn(table, name) ? table[name] : undefined;
}
