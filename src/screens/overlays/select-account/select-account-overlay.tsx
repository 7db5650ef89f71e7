/**
 * Lets people choose one of the given accounts.
 */
import { Component, createRef } from 'react';
import { FlatList } from 'react-native';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import type { Options } from '#/platform/navigation';
import { AccountChoice } from '#/screens/components/account-choice';
import type { Account } from '#/storage/models/account';
import { choicePanelSize, EmptyState, OverlayPanel } from '#/ui/kit';

interface SelectAccountOverlayProps {
  accounts: readonly Account[];
  /**
   * Compared by address and not by object, so another instance of the same account is still shown
   * as checked. Without it, no row is checked.
   */
  selected?: Account;
  onSelect?: (account: Account) => void;
  onClose?: () => void;
}

/**
 * Keeps no state: a tap is the final choice, with no separate step to confirm it.
 */
export class SelectAccountOverlay extends Component<SelectAccountOverlayProps> {
  static screenName = AppScreens.Overlay.SelectAccount;
  static options: Options = { statusBar: { visible: true, style: 'light' } };

  private readonly panel = createRef<OverlayPanel>();

  private choose = (account: Account): void => {
    // The caller hears of the choice before the panel starts to close, and it isn't awaited.
    // Tapping the account that is already checked reports it as well.
    this.props.onSelect?.(account);
    this.panel.current?.close();
  };

  override render() {
    const { selected, onClose } = this.props;
    // Sorts a copy, because `sort` changes the array in place and the list belongs to the caller.
    // Accounts with the orders 2, 0 and 1 are shown as 0, 1, 2.
    const accounts = [...this.props.accounts].sort((one, other) => one.order - other.order);
    // The panel's height and the room below the last row both come from the number of accounts,
    // which may be zero. The list then shows its empty text.
    const { height, endRoom } = choicePanelSize(accounts.length);
    return (
      <OverlayPanel
        button={{ label: Localize.t('global.cancel') }}
        height={height}
        id={SelectAccountOverlay.screenName}
        onClose={onClose}
        ref={this.panel}
        testID="select-account-overlay"
        title={Localize.t('account.myAccounts')}
      >
        <FlatList
          contentContainerStyle={{ paddingBottom: endRoom }}
          data={accounts}
          keyExtractor={({ address }) => address}
          ListEmptyComponent={<EmptyState text={Localize.t('account.noAccountYet')} />}
          renderItem={({ item: account }) => (
            <AccountChoice
              account={account}
              checked={account.address === selected?.address}
              onPress={() => this.choose(account)}
            />
          )}
          showsVerticalScrollIndicator={false}
        />
      </OverlayPanel>
    );
  }
}
