/**
 * A catalogue of texts, in groups. English has all keys. Other languages have those that are translated, and may end
 * with the group `moment`, which has the texts for dates.
 */
// biome-ignore lint/style/noRestrictedImports: the catalogues are outside of the source folder.
import { errors, global as general, onboarding } from '../../../locale/en.json';

export type TranslationCatalog = Record<string, object>;

type English = typeof import('../../../locale/en.json');

export type TranslationKey = {
  [Group in keyof English]: `${Group}.${keyof English[Group] & string}`;
}[keyof English];

/**
 * The English texts. At first only those of the first screen, and those that may appear above it. The index adds the
 * others.
 */
export const english: TranslationCatalog = { errors, global: general, onboarding };

/** Returns the text for a key such as "group.name", if the catalogue has it. */
export function find(catalogue: TranslationCatalog, key: string): string | undefined {
  const point = key.indexOf('.');
  const group = own(catalogue, key.slice(0, point));
  const text = group && own(group, key.slice(point + 1));
  return typeof text === 'string' ? text : undefined;
}

/** Only finds own members, because keys may come from outside: "constructor" must not find anything. */
export function own<Holder extends object>(holder: Holder, name: string): Holder[keyof Holder] | undefined {
  return Object.hasOwn(holder, name) ? holder[name as keyof Holder] : undefined;
}
