/**
 * A bridge between two chains. Each side has an account that holds the assets (the "door") and the asset itself.
 */
import { BinaryParser } from '#/ledger/codec/binary-parser';
import { joinBytes } from '#/ledger/codec/bytes';
import { AccountID } from './account-id';
import { Issue } from './issue';
import { hasExactly } from './members';
import { SerializedType } from './serialized-type';

/**
 * The bytes hold four parts in a fixed order, with a length byte before each of the two accounts.
 * `joined` writes that form and `partsOf` reads it, so the two must change together.
 */
export class XChainBridge extends SerializedType {
  /**
   * This order is the order of the bytes, and the names are the keys in JSON.
   */
  static readonly TYPE_ORDER = [
    ['LockingChainDoor', AccountID],
    ['LockingChainIssue', Issue],
    ['IssuingChainDoor', AccountID],
    ['IssuingChainIssue', Issue],
  ] as const;
  /**
   * Must stay below `TYPE_ORDER`, because static fields are set from top to bottom.
   */
  static readonly ZERO_XCHAIN_BRIDGE = new XChainBridge(joined(XChainBridge.TYPE_ORDER.map(([, Type]) => new Type())));

  constructor(bytes: Uint8Array = XChainBridge.ZERO_XCHAIN_BRIDGE.bytes) {
    super(bytes);
  }

  static override from(value: unknown): XChainBridge {
    if (value instanceof XChainBridge) return value;
    const names = XChainBridge.TYPE_ORDER.map(([name]) => name);
    if (!hasExactly(value, names)) throw new Error('Invalid type to construct an XChainBridge');
    return new XChainBridge(joined(XChainBridge.TYPE_ORDER.map(([name, Type]) => Type.from(value[name]))));
  }

  /**
   * Reads part by part, as the parser of each type decides how many bytes it takes, then writes
   * the length bytes anew.
   */
  static override fromParser(parser: BinaryParser): XChainBridge {
    return new XChainBridge(joined(partsOf(parser).map(([, part]) => part)));
  }

  override toJSON(): unknown {
    const parts = partsOf(new BinaryParser(this.bytes));
    return Object.fromEntries(parts.map(([name, part]) => [name, part.toJSON()]));
  }
}

/** Accounts have their length written before them here, as in a field of their own. */
function joined(parts: (AccountID | Issue)[]): Uint8Array {
  const length = Uint8Array.of(AccountID.width);
  return joinBytes(parts.flatMap((part) => (part instanceof AccountID ? [length, part.bytes] : [part.bytes])));
}

function partsOf(parser: BinaryParser): [name: string, part: AccountID | Issue][] {
  return XChainBridge.TYPE_ORDER.map(([name, Type]) => {
    // Passes over the length byte. Without this, the account would start one byte too early.
    if (Type === AccountID) parser.skip(1);
    return [name, Type.fromParser(parser)];
  });
}
