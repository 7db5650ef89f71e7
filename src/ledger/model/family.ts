/**
 * Everything that belongs to one type: its class, its explanation, and the checks before it is signed.
 */
import type { Account } from '#/storage/models/account';
import type { Explainable, Explanation } from './explanation';
import type { Json } from './fields';

export interface Family<Item> {
  readonly model: (new (json: Json, metadata?: Json) => Item) & { readonly Type: string };
  readonly explain: Explanation<Item>;
  /** Rejects with a message for people if `account` may not sign the transaction. */
  validate?(transaction: Item, account: Account): Promise<void>;
}

export type Validation<Item> = NonNullable<Family<Item>['validate']>;

/** Has one row for each type, under the type's own name. */
export type Families<Type extends string, Item> = {
  readonly [Name in Type]: Family<Item> & { readonly model: { readonly Type: Name } };
};

/** Makes a row of such a table. It ensures that the explanation and the checks fit the class. */
export function family<Item extends Explainable, Model extends Family<Item>['model']>(
  model: Model & (new (json: Json, metadata?: Json) => Item),
  explain: Explanation<NoInfer<Item>>,
  validate?: Validation<NoInfer<Item>>,
) {
  return { model, explain, validate };
}
