/**
 * A bridge between two chains: an account that holds the assets on each side, and which assets those are.
 */
import { type BinaryParser, readValue } from '#/ledger/codec/binary-parser';
import type { BytesList } from '#/ledger/codec/bytes-list';
import type { Coder } from '#/ledger/codec/coder';
import { putAccount, readAccount } from './account-id';
import { ZERO_160 } from './hash';
import { Issue } from './issue';
import { bytesOf, hasExactly, SerializedType } from './serialized-type';

/** Each account carries its length, as it would in a field of its own. */
const lengthOfAccount = 20;

const sides = ['LockingChain', 'IssuingChain'] as const;

function putBridge(out: BytesList, value: unknown): void {
  if (value instanceof XChainBridge) return void out.put(value.bytes);
  if (!hasExactly(value, ['IssuingChainDoor', 'IssuingChainIssue', 'LockingChainDoor', 'LockingChainIssue'])) {
    throw new Error('Invalid type to construct an XChainBridge');
  }
  for (const side of sides) {
    out.putByte(lengthOfAccount);
    putAccount(out, value[`${side}Door`]);
    out.put(Issue.from(value[`${side}Issue`]).bytes);
  }
}

function readBridge(parser: BinaryParser): unknown {
  return Object.fromEntries(
    sides.flatMap((side) => {
      parser.skip(1);
      const door = readAccount(parser);
      return [
        [`${side}Door`, door],
        [`${side}Issue`, Issue.fromParser(parser).toJSON()],
      ];
    }),
  );
}

export class XChainBridge extends SerializedType {
  static readonly coder: Coder = { write: putBridge, read: readBridge };
  static readonly ZERO_XCHAIN_BRIDGE = new XChainBridge(
    Uint8Array.from(sides.flatMap(() => [lengthOfAccount, ...ZERO_160, ...ZERO_160])),
  );

  constructor(bytes?: Uint8Array) {
    super(bytes ?? XChainBridge.ZERO_XCHAIN_BRIDGE.bytes);
  }

  static override from(value: unknown): XChainBridge {
    return value instanceof XChainBridge ? value : new XChainBridge(bytesOf(XChainBridge.coder, value));
  }

  static override fromParser(parser: BinaryParser): XChainBridge {
    const parts = sides.flatMap(() => {
      parser.skip(1);
      return [lengthOfAccount, ...parser.view(lengthOfAccount), ...Issue.fromParser(parser).bytes];
    });
    return new XChainBridge(Uint8Array.from(parts));
  }

  override toJSON(): unknown {
    return readValue(XChainBridge, this.bytes);
  }
}
