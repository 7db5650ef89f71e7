/**
 * The languages to choose from, each once and by its own name.
 */
import { Localize } from '#/base/localize';

export function languageItems(): { value: string; title: string }[] {
  // Codes that share a catalogue share its name: the first one stands for them.
  const codes = new Map<string, string>();
  for (const { code, nameLocal } of Localize.getLocales()) {
    if (!codes.has(nameLocal)) codes.set(nameLocal, code);
  }
  return [...codes]
    .map(([title, value]) => ({ value, title }))
    .sort((one, other) => (one.title < other.title ? -1 : 1));
}
