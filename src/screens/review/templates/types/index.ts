/**
 * What each type of transaction tells of itself.
 */
import { accountRows } from './accounts';
import { moneyRows } from './money';
import { thingRows } from './things';

export const typeRows = { ...accountRows, ...moneyRows, ...thingRows };
