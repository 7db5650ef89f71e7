/**
 * Where the simulated cards lie. It is no part of the app: whoever wipes Kelvo still has the cards.
 */
import { disk } from '#/platform/disk';
import { type ModelName, models, SimulatedCard } from './card';

const nameOf = (model: ModelName) => `simulated: ${model}`;

/** One of each kind, made when it is first looked for. */
export function cardsAtHand(): SimulatedCard[] {
  return (Object.keys(models) as ModelName[]).map((model) => {
    const saved = disk.get('keys', nameOf(model));
    if (typeof saved === 'string') return SimulatedCard.restore(saved);
    const card = SimulatedCard.make(model);
    disk.put('keys', nameOf(model), card.save());
    return card;
  });
}

export async function putBack(card: SimulatedCard): Promise<void> {
  disk.put('keys', nameOf(card.name), card.save());
  await disk.settled();
}
