/**
 * Stores the simulated cards. They aren't part of the app, so they are still there after Kelvo has been wiped.
 */
import { disk } from '#/platform/disk';
import { type ModelName, models, SimulatedCard } from './card';

const nameOf = (model: ModelName) => `simulated: ${model}`;

/** Returns one card of each kind. A card is created when it is needed for the first time. */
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
