/**
 * One of the user's accounts in a list from which one is chosen.
 */
import type { ReactNode } from 'react';
import type { Account } from '#/storage/models/account';
import { AddressText, ChoiceRow } from '#/ui/kit';
import { shownAddress } from './shown-address';

interface AccountChoiceProps {
  account: Account;
  checked: boolean;
  /** Dots in place of the address. */
  discreet?: boolean;
  onPress?: () => void;
  /** Below the address. */
  children?: ReactNode;
}

export function AccountChoice({ account, checked, discreet, onPress, children }: AccountChoiceProps) {
  const { label, address } = account;
  return (
    <ChoiceRow checked={checked} label={label} onPress={onPress} testID={`account-${address}`}>
      <AddressText>{shownAddress(address, discreet)}</AddressText>
      {children}
    </ChoiceRow>
  );
}
