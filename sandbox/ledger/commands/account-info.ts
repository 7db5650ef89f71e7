import { accountFlags, has } from '../flags';
import { accountKey, signerListKey } from '../keys';
import { accountIn, type Command, ledgerOf, stateOf } from './command';

export const accountInfo: Command = (call) => {
  const account = accountIn(call);
  const index = signerListKey(account.Account);
  const signerList = stateOf(call).get(index);
  const flags = Object.entries(accountFlags).map(([name, flag]) => [name, has(account.Flags, flag)]);
  return {
    account_data: {
      ...account,
      index: accountKey(account.Account),
      ...(call.request.signer_lists === true && { signer_lists: signerList ? [{ ...signerList, index }] : [] }),
    },
    account_flags: Object.fromEntries(flags),
    ...ledgerOf(call),
  };
};
