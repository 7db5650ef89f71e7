/**
 * Keeps the entries that were asked for last.
 */
export class LRUCache<Key, Value> {
  /** The one asked for longest ago comes first. */
  private readonly cache = new Map<Key, Value>();

  constructor(readonly maxSize: number) {}

  get(key: Key): Value | undefined {
    const value = this.cache.get(key);
    if (value === undefined) return undefined;
    this.cache.delete(key);
    this.cache.set(key, value);
    return value;
  }

  /** The value of a known key changes in its place. */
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
