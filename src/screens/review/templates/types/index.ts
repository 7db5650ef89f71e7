/**
 * The rows of all types that have no template.
 */
import { accountRows } from './accounts';
import { moneyRows } from './money';
import { thingRows } from './things';

export const typeRows = { ...accountRows, ...moneyRows, ...thingRows };
