/**
 * Converts a node's answer about an account to the form in which it is stored.
 */
import { DROPS_PER_UNIT } from '#/base/drops';
import { numberOf, recordOf, textOf } from '#/base/unknown';
import type { Reply } from '#/ledger/network/reply';
import { parseDecimal } from '#/platform/decimal';
import type { AccountDetails } from '#/storage/models/account-details';
import type { Fields } from '#/storage/models/fields';

/** The details of an account that doesn't exist on this network's ledger. */
export const unknownAccount: Fields<AccountDetails> = {
  ownerCount: 0,
  sequence: 0,
  balance: 0,
  flagsString: '{}',
  regularKey: '',
  domain: '',
  emailHash: '',
  messageKey: '',
  importSequence: 0,
  reward: {},
};

/**
 * Reads an answer to `account_info`. Throws if the balance is missing, because a full account would otherwise look
 * empty.
 */
export function readAccountDetails({ account_data, account_flags }: Reply): Fields<AccountDetails> {
  const root = recordOf(account_data);
  const drops = parseDecimal(root.Balance);
  if (!drops) throw new Error('The node told no balance.');
  return {
    ownerCount: numberOf(root.OwnerCount) ?? 0,
    sequence: numberOf(root.Sequence) ?? 0,
    balance: drops.div(DROPS_PER_UNIT).toNumber(),
    flagsString: JSON.stringify(recordOf(account_flags)),
    regularKey: textOf(root.RegularKey) ?? '',
    domain: textOf(root.Domain) ?? '',
    emailHash: textOf(root.EmailHash) ?? '',
    messageKey: textOf(root.MessageKey) ?? '',
    ...(textOf(root.AccountIndex) && { accountIndex: textOf(root.AccountIndex) }),
    reward: {
      rewardAccumulator: textOf(root.RewardAccumulator),
      rewardLgrFirst: numberOf(root.RewardLgrFirst),
      rewardLgrLast: numberOf(root.RewardLgrLast),
      rewardTime: numberOf(root.RewardTime),
    },
  };
}
