import { readAccountFlags } from '#/ledger/network/account-flags';
import { accountKey, signerListKey } from '../keys';
import { accountIn, type Command, ledgerOf, stateOf } from './command';

export const accountInfo: Command = (call) => {
  const account = accountIn(call);
  const index = signerListKey(account.Account);
  const signerList = stateOf(call).get(index);
  return {
    account_data: {
      ...account,
      index: accountKey(account.Account),
      ...(call.request.signer_lists === true && { signer_lists: signerList ? [{ ...signerList, index }] : [] }),
    },
    account_flags: readAccountFlags(account.Flags),
    ...ledgerOf(call),
  };
};
