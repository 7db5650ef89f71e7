/**
 * The hash tree of a ledger's transactions and objects. Each digit of an index selects one of 16 branches.
 */
import type { BytesSink } from './bytes-list';
import { HashPrefix } from './hash-prefix';
import { Sha512Half } from './hashes';
import { Hash256 } from './types';

/**
 * The content of a leaf. It writes its bytes without the index, which the leaf adds itself.
 */
interface ShaMapItem {
  hashPrefix(): Uint8Array;
  toBytesSink(sink: BytesSink): void;
}

/**
 * A node's hash covers its prefix and then what `toBytesSink` writes. Inner nodes write the hashes
 * of their branches, so hashing the root walks the whole tree. Nothing is cached, so items can
 * still be added after a call of `hash`.
 */
abstract class ShaMapNode {
  abstract isLeaf(): boolean;
  abstract hashPrefix(): Uint8Array;
  abstract toBytesSink(sink: BytesSink): void;

  isInner(): boolean {
    return !this.isLeaf();
  }

  hash(): Hash256 {
    const hash = Sha512Half.put(this.hashPrefix());
    this.toBytesSink(hash);
    return hash.finish();
  }
}

export class ShaMapLeaf extends ShaMapNode {
  constructor(
    readonly index: Hash256,
    readonly item?: ShaMapItem,
  ) {
    super();
  }

  isLeaf(): boolean {
    return true;
  }

  hashPrefix(): Uint8Array {
    return this.item?.hashPrefix() ?? new Uint8Array(0);
  }

  /**
   * The index follows the content, so equal items in different places have different hashes.
   */
  toBytesSink(sink: BytesSink): void {
    this.item?.toBytesSink(sink);
    this.index.toBytesSink(sink);
  }
}

export class ShaMapInner extends ShaMapNode {
  /** Has one bit for each branch that is in use. */
  slotBits = 0;
  private readonly branches: (ShaMapNode | undefined)[] = Array.from({ length: 16 });

  /**
   * `depth` is the position of the index digit that this node goes by, 0 for the root.
   */
  constructor(private readonly depth = 0) {
    super();
  }

  isLeaf(): boolean {
    return false;
  }

  hashPrefix(): Uint8Array {
    return HashPrefix.innerNode;
  }

  /**
   * Also replaces a node: the bit of the slot is then set already and stays set.
   */
  setBranch(slot: number, node: ShaMapNode): void {
    this.slotBits |= 1 << slot;
    this.branches[slot] = node;
  }

  empty(): boolean {
    return this.slotBits === 0;
  }

  override hash(): Hash256 {
    return this.empty() ? new Hash256() : super.hash();
  }

  /**
   * Writes 16 × 32 = 512 bytes however few branches are in use, so the slot of a branch affects
   * the hash.
   */
  toBytesSink(sink: BytesSink): void {
    for (const branch of this.branches) sink.put((branch?.hash() ?? Hash256.ZERO_256).bytes);
  }

  /**
   * Goes down one digit per level until it finds a free slot or a leaf. A leaf in the way moves
   * into a new inner node together with the new item, again and again while their digits agree.
   * Adding 'ABC2' to a tree with 'ABC1' creates inner nodes at depths 1, 2 and 3; in the last, the
   * leaves take slots 1 and 2.
   */
  addItem(index: Hash256 | undefined, item?: ShaMapItem, leaf?: ShaMapLeaf): void {
    if (!index) throw new Error('');
    const slot = index.nibblet(this.depth);
    const taken = this.branches[slot];
    if (!taken) this.setBranch(slot, leaf ?? new ShaMapLeaf(index, item));
    else if (taken instanceof ShaMapInner) taken.addItem(index, item, leaf);
    else if (taken instanceof ShaMapLeaf) {
      // Equal indexes never part, so splitting would run past their last digit.
      if (taken.index.eq(index)) throw new Error('There is an item with this index.');
      const inner = new ShaMapInner(this.depth + 1);
      // Hands over the existing leaf, so it is moved and not built anew.
      inner.addItem(taken.index, taken.item, taken);
      inner.addItem(index, item, leaf);
      this.setBranch(slot, inner);
    } else throw new Error('invalid ShaMap.addItem call');
  }
}

export class ShaMap extends ShaMapInner {}
