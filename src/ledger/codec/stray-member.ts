/**
 * Finds what the binary form of an object has no place for. The codec leaves such members out, as nodes add many to what
 * they tell; where people are about to sign, none may get lost.
 */
import type { XrplDefinitionsBase } from './definitions';

/** Nodes tell the last two of each hop. They follow from the others. */
const hopMembers = ['account', 'currency', 'issuer', 'type', 'type_hex'];

/**
 * What entries of the lists that anything may carry consist of. Ledgers refuse the rest, but never see a sign-in: there it
 * would be signed beside what people read.
 */
const entryMembers: Record<string, string[] | undefined> = {
  HookParameters: ['HookParameter', 'HookParameterName', 'HookParameterValue'],
  Memos: ['Memo', 'MemoData', 'MemoFormat', 'MemoType'],
  Signers: ['Signer', 'Account', 'SigningPubKey', 'TxnSignature'],
};

/** Its name, or that of one further inside. */
export function strayMember(value: unknown, definitions: XrplDefinitionsBase): string | undefined {
  for (const [name, member] of Object.entries(Object(value))) {
    if (member === undefined) continue;
    const field = definitions.field.get(name);
    const found = field?.isSerialized
      ? (strayInside(field.type.name, member, definitions) ?? strayInEntries(member, entryMembers[name]))
      : name;
    if (found) return found;
  }
}

function strayInEntries(list: unknown, known?: string[]): string | undefined {
  if (!known || !Array.isArray(list)) return undefined;
  const records = list.flatMap((entry) => [entry, ...Object.values(Object(entry))]);
  return records.flatMap((record) => Object.keys(Object(record))).find((name) => !known.includes(name));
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
