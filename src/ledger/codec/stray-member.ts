/**
 * Finds what the binary form of an object has no place for. The codec leaves such members out, as nodes add many to what
 * they tell; where people are about to sign, none may get lost.
 */
import type { XrplDefinitionsBase } from './definitions';

/** Nodes tell the last two of each hop. They follow from the others. */
const hopMembers = ['account', 'currency', 'issuer', 'type', 'type_hex'];

/** Its name, or that of one further inside. */
export function strayMember(value: unknown, definitions: XrplDefinitionsBase): string | undefined {
  for (const [name, member] of Object.entries(Object(value))) {
    if (member === undefined) continue;
    const field = definitions.field.get(name);
    const found = field?.isSerialized ? strayInside(field.type.name, member, definitions) : name;
    if (found) return found;
  }
}

function strayInside(type: string, member: unknown, definitions: XrplDefinitionsBase): string | undefined {
  if (type === 'STObject') return strayMember(member, definitions);
  if (!Array.isArray(member)) return undefined;
  if (type === 'PathSet') {
    const names = member.flat().flatMap((hop) => Object.keys(Object(hop)));
    return names.find((name) => !hopMembers.includes(name));
  }
  if (type !== 'STArray') return undefined;
  for (const each of member) {
    const found = strayMember(each, definitions);
    if (found) return found;
  }
}
