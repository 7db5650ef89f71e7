import { hooks } from './hooks';
import { identity } from './identity';
import { money } from './money';
import { multiPurposeTokens } from './multi-purpose-tokens';
import { ownAccount } from './own-account';
import { pools } from './pools';
import { things } from './things';

/** At least one example of each type. They can be sent one after another. */
export const examples = [...money, ...pools, ...ownAccount, ...identity, ...things, ...multiPurposeTokens, ...hooks];
