/**
 * What belongs to one type: its class, how it is put into words, and what may speak against signing it.
 */
import type { Account } from '#/storage/models/account';
import type { Explainable, Explanation } from './explanation';
import type { Json } from './fields';

export interface Family<Item> {
  readonly model: (new (json: Json, metadata?: Json) => Item) & { readonly Type: string };
  readonly explain: Explanation<Item>;
  /** Rejects with an error for the user when the transaction may not be signed from the account. */
  validate?(transaction: Item, account: Account): Promise<void>;
}

export type Validation<Item> = NonNullable<Family<Item>['validate']>;

/** One row for each type, under its own name. */
export type Families<Type extends string, Item> = {
  readonly [Name in Type]: Family<Item> & { readonly model: { readonly Type: Name } };
};

/** A row of a table of families. Explanation and validation must be made for the class. */
export function family<Item extends Explainable, Model extends Family<Item>['model']>(
  model: Model & (new (json: Json, metadata?: Json) => Item),
  explain: Explanation<NoInfer<Item>>,
  validate?: Validation<NoInfer<Item>>,
) {
  return { model, explain, validate };
}
