/**
 * A catalogue: groups of texts by key. English defines every key; another language holds what it translates, and may
 * end with the group `moment`, the phrases of its dates.
 */
export type Catalogue = Record<string, object>;

type English = typeof import('../../../locale/en.json');

export type TranslationKey = {
  [Group in keyof English]: `${Group}.${keyof English[Group] & string}`;
}[keyof English];

const files = import.meta.glob<Catalogue>('/locale/en.json', { import: 'default', eager: true });

export const english: Catalogue = files['/locale/en.json'] ?? {};

/** The text of a key "group.name", if the catalogue has it. */
export function find(catalogue: Catalogue, key: string): string | undefined {
  const point = key.indexOf('.');
  const group = own(catalogue, key.slice(0, point));
  const text = group && own(group, key.slice(point + 1));
  return typeof text === 'string' ? text : undefined;
}

/** Keys come from outside too: "constructor" is none. */
export function own<Holder extends object>(holder: Holder, name: string): Holder[keyof Holder] | undefined {
  return Object.hasOwn(holder, name) ? holder[name as keyof Holder] : undefined;
}
