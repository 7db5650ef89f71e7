/**
 * For tests: describes in a short form what each account sees of a transaction or ledger object.
 */
import { readFileSync } from 'node:fs';
import type { Participant } from './explanation';
import { ExplainerFactory, LedgerObjectFactory, TransactionFactory } from './factory';
import type { AmountValue, Json } from './fields';

export interface Example {
  name: string;
  /** The addresses, by their role in the example. */
  people: Record<string, string>;
  tx?: Json;
  meta?: Json;
  entry?: Json;
}

export const readExamples = (file: URL): Example[] =>
  readFileSync(file, 'utf8')
    .trim()
    .split('\n')
    .map((text) => JSON.parse(text));

export function itemOf({ entry, ...transaction }: Pick<Example, 'tx' | 'meta' | 'entry'>) {
  const item = entry ? LedgerObjectFactory.fromLedger(entry) : TransactionFactory.fromLedger(transaction);
  if (!item) throw new Error('The app has no such object.');
  return item;
}

const signs = { INC: '+', DEC: '-' };
const amountText = ({ value, currency }: AmountValue) => `${value} ${currency}`.trim();

/**
 * Returns the label and the changes for the viewer, such as "+5 XRP". Changes that may still happen have a question
 * mark.
 */
function seenBy(address: string, example: Example): string {
  const explainer = ExplainerFactory.fromInstance(itemOf(example), { address });
  const { mutate, factor = [] } = explainer.getMonetaryDetails();
  const moved = [...mutate.DEC, ...mutate.INC].map((change) => signs[change.action] + amountText(change));
  const named = factor.map(({ action, effect, ...amount }) => {
    const isOpen = action && effect === 'POTENTIAL_EFFECT';
    return `${action ? signs[action] : ''}${amountText(amount)}${isOpen ? '?' : ''}`;
  });
  return [explainer.getEventsLabel(), ...(moved.length > 0 ? moved : named)].join(', ');
}

const participantText = ({ address, tag }: Participant = {}) =>
  address && (tag === undefined ? address : `${address}:${tag}`);

/** Replaces addresses by their role, and shortens long ids. */
export function tell(example: Example) {
  const people = { ...example.people, stranger: 'rStranger' };
  const legible = (text: string) =>
    Object.entries(people)
      .reduce((result, [part, address]) => result.replaceAll(address, part), text)
      .replace(/\b([0-9A-F]{4})[0-9A-F]{36,60}\b/g, '$1...');

  const explainer = ExplainerFactory.fromInstance(itemOf(example), { address: people.stranger });
  const { start, end } = explainer.getParticipants();
  const views = Object.entries(people).map(([part, address]) => [part, legible(seenBy(address, example))] as const);
  const first = views[0]?.[1];
  return {
    participants: legible([start, end].map(participantText).filter(Boolean).join(' > ')),
    /** This is a single text if all accounts see the same. */
    views: views.every(([, text]) => text === first) ? first : Object.fromEntries(views),
    sentences: legible(explainer.generateDescription()).split(/\r?\n/),
  };
}
