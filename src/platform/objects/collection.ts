/**
 * Lists of records that always show the latest state. They can be read like arrays. A loop sees the records that were
 * in the list when it began.
 */
export interface Collection<Item> extends ReadonlyArray<Item> {
  isEmpty(): boolean;
  /** Sorts by a field, in ascending order. Records with equal values keep their order. */
  sorted(field: string & keyof Item): Collection<Item>;
}

/** The list that is stored in a field of a record. */
export interface List<Item> extends Collection<Item> {
  /** Works only within a write. */
  push(...items: Item[]): number;
  /** `false` when the record that has this list is deleted. */
  isValid(): boolean;
}

/** `items` returns the current content, which callers must not change. `more` has members that arrays don't have. */
export function liveCollection<Item, More extends object = object>(
  items: () => readonly Item[],
  more?: More,
): Collection<Item> & More {
  const members: Record<PropertyKey, unknown> = {
    isEmpty: () => items().length === 0,
    sorted: (field: string & keyof Item) => liveCollection(() => sortedBy(items(), field)),
    ...more,
  };
  const proxy = new Proxy([] as Item[], {
    get(_target, member) {
      if (Object.hasOwn(members, member)) return members[member];
      const content = items();
      const value = Reflect.get(content, member);
      return typeof value === 'function' ? value.bind(content) : value;
    },
    has: (_target, member) => Object.hasOwn(members, member) || Reflect.has(items(), member),
    set: () => false,
    deleteProperty: () => false,
    // Lets callers copy or compare the list member by member.
    ownKeys: () => Reflect.ownKeys(items()),
    getOwnPropertyDescriptor: (_target, member) => {
      const descriptor = Reflect.getOwnPropertyDescriptor(items(), member);
      return descriptor && { ...descriptor, writable: true, configurable: member !== 'length' };
    },
  });
  // The proxy answers for the members of `more` and for those of an array.
  return proxy as unknown as Collection<Item> & More;
}

function sortedBy<Item>(items: readonly Item[], field: keyof Item): Item[] {
  return [...items].sort((a, b) => {
    const [left, right] = [a[field], b[field]];
    const [hasLeft, hasRight] = [left !== undefined, right !== undefined];
    if (!hasLeft || !hasRight) return Number(hasLeft) - Number(hasRight);
    // Two dates are different objects even if they are equal, so they need this comparison.
    if (left < right) return -1;
    return left > right ? 1 : 0;
  });
}
