/**
 * A cache with a limited number of entries. When it is full, the entry that was read longest ago is removed.
 */
export class LRUCache<Key, Value> {
  /** The first entry is the one that was read longest ago. */
  private readonly cache = new Map<Key, Value>();

  constructor(readonly maxSize: number) {}

  get(key: Key): Value | undefined {
    const value = this.cache.get(key);
    if (value === undefined) return undefined;
    this.cache.delete(key);
    this.cache.set(key, value);
    return value;
  }

  /** A new value for a known key doesn't count as reading it. */
  set(key: Key, value: Value): void {
    if (!this.cache.has(key) && this.cache.size >= this.maxSize) {
      const [oldest] = this.cache.keys();
      this.cache.delete(oldest as Key);
    }
    this.cache.set(key, value);
  }

  delete(key: Key): void {
    this.cache.delete(key);
  }

  clear(): void {
    this.cache.clear();
  }
}
