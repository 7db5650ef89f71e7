/**
 * The languages that people can choose from. Each is listed once, with its name in its own language.
 */
import { Localize } from '#/base/localize';

export function languageItems(): { value: string; title: string }[] {
  // Several codes may have the same texts and the same name. Only the first one is listed.
  const codes = new Map<string, string>();
  for (const { code, nameLocal } of Localize.getLocales()) {
    if (!codes.has(nameLocal)) codes.set(nameLocal, code);
  }
  return [...codes]
    .map(([title, value]) => ({ value, title }))
    .sort((one, other) => (one.title < other.title ? -1 : 1));
}
