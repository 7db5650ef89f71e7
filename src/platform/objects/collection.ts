/**
 * Lists that follow later writes. They read like arrays; a loop over one goes over what it held when the loop began.
 */
export interface Collection<Item> extends ReadonlyArray<Item> {
  isEmpty(): boolean;
  /** In ascending order of a field; records that are equal there stay in their order. */
  sorted(field: string & keyof Item): Collection<Item>;
}

/** A field that holds a list. */
export interface List<Item> extends Collection<Item> {
  /** Only within a write. */
  push(...items: Item[]): number;
  /** False once the record that owns the list is deleted. */
  isValid(): boolean;
}

/** `items` gives the present content, which nobody may change; `more` are members beside those of an array. */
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
    // For whoever compares or copies member by member.
    ownKeys: () => Reflect.ownKeys(items()),
    getOwnPropertyDescriptor: (_target, member) => {
      const descriptor = Reflect.getOwnPropertyDescriptor(items(), member);
      return descriptor && { ...descriptor, writable: true, configurable: member !== 'length' };
    },
  });
  // The members above and those of an array, which the proxy answers between them.
  return proxy as unknown as Collection<Item> & More;
}

function sortedBy<Item>(items: readonly Item[], field: keyof Item): Item[] {
  return [...items].sort((a, b) => {
    const [left, right] = [a[field], b[field]];
    const [hasLeft, hasRight] = [left !== undefined, right !== undefined];
    if (!hasLeft || !hasRight) return Number(hasLeft) - Number(hasRight);
    // Equal dates are different objects: neither comes first.
    if (left < right) return -1;
    return left > right ? 1 : 0;
  });
}
