/**
 * Finds members of an object that have no place in its binary form. The codec leaves them out, because nodes add many
 * to their answers. Before people sign, though, nothing that they read may be missing from what they sign.
 */
import type { XrplDefinitionsBase } from './definitions';

/** Nodes add the last two to each hop of a path. They can be derived from the others. */
const hopMembers = ['account', 'currency', 'issuer', 'type', 'type_hex'];

/**
 * The members that an entry of these lists may have. Ledgers refuse any others in a transaction, but a sign-in never
 * reaches a ledger: people would sign members that they don't see.
 */
const entryMembers: Record<string, string[] | undefined> = {
  HookParameters: ['HookParameter', 'HookParameterName', 'HookParameterValue'],
  Memos: ['Memo', 'MemoData', 'MemoFormat', 'MemoType'],
  Signers: ['Signer', 'Account', 'SigningPubKey', 'TxnSignature'],
};

/** Returns the name of the first such member, also of one deeper inside. */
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
