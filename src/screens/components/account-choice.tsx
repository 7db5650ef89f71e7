/**
 * A row for one of the user's accounts, in a list where people choose one.
 */
import type { ReactNode } from 'react';
import { View } from 'react-native';
import { StyleService } from '#/app/theme';
import type { Account } from '#/storage/models/account';
import { AddressText, ChoiceRow } from '#/ui/kit';
import { shownAddress } from './shown-address';

interface AccountChoiceProps {
  account: Account;
  checked: boolean;
  /** Shows dots in place of the address. */
  discreet?: boolean;
  onPress?: () => void;
  /** What stands below the address. */
  children?: ReactNode;
}

export function AccountChoice({ account, checked, discreet, onPress, children }: AccountChoiceProps) {
  const { label, address } = account;
  return (
    <ChoiceRow checked={checked} label={label} onPress={onPress} testID={`account-${address}`}>
      <AddressText>{shownAddress(address, discreet)}</AddressText>
      {children ? <View style={styles.below}>{children}</View> : null}
    </ChoiceRow>
  );
}

const styles = StyleService.create({ below: { marginTop: 2 } });
