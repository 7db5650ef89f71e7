/**
 * Lets people choose the account that the app uses.
 */
import { Component, createRef } from 'react';
import { FlatList } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import type { Options } from '#/platform/navigation';
import { accessAmong } from '#/screens/components/account-access';
import { AccountChoice } from '#/screens/components/account-choice';
import { AccountFact } from '#/screens/components/account-fact';
import type { Account } from '#/storage/models/account';
import { AccountRepository, CoreRepository } from '#/storage/repositories';
import { choicePanelSize, EmptyState, OverlayPanel } from '#/ui/kit';

interface SwitchAccountOverlayProps {
  /** Shows dots in place of the addresses. */
  discreetMode?: boolean;
  /**
   * Without it, the panel gets no button at all, so `addAccount` can't be reached.
   */
  showAddAccountButton?: boolean;
  /** Called with the new default account. */
  onSwitch?: (account: Account) => void;
  onClose?: () => void;
}

export class SwitchAccountOverlay extends Component<SwitchAccountOverlayProps> {
  static screenName = AppScreens.Overlay.SwitchAccount;
  static options: Options = { statusBar: { visible: true, style: 'light' } };

  private readonly panel = createRef<OverlayPanel>();
  // These lists are copied when the panel opens, so that its rows don't move.
  private readonly accounts = [...AccountRepository.getAccounts({ hidden: false }).sorted('order')];
  /**
   * Built once from the copied list and the accounts that could sign at that time. `renderRow`
   * asks it about each account and spreads the answer into the row's `AccountFact`.
   */
  private readonly accessOf = accessAmong(this.accounts, AccountRepository.getSignableAccounts());
  /**
   * Keeps the address as it was at opening, so the checked row doesn't move while the panel closes
   * after a choice. Without a default account it is undefined, and no row is checked.
   */
  private readonly current = CoreRepository.getDefaultAccount()?.address;

  private choose = (account: Account): void => {
    // The new default is stored before `onSwitch` runs, so a callback that reads the default
    // account finds the chosen one. Closing comes last.
    CoreRepository.setDefaultAccount(account);
    this.props.onSwitch?.(account);
    this.panel.current?.close();
  };

  private addAccount = (): void => {
    // The next screen is pushed by the callback of `close`, so the panel controls the order of the
    // two.
    this.panel.current?.close(() => Navigator.push(AppScreens.Account.Add));
  };

  override render() {
    const { showAddAccountButton, onClose } = this.props;
    // The copied list keeps its length, so the size stays the same for as long as the panel is
    // open. `endRoom` becomes the padding below the last row.
    const { height, endRoom } = choicePanelSize(this.accounts.length);
    const add = { label: Localize.t('home.addAccount'), icon: 'IconPlus', onPress: this.addAccount } as const;
    // The position can serve as the key because the copied list is never reordered. It also avoids
    // reading the address of an account that has been removed.
    return (
      <OverlayPanel
        button={showAddAccountButton ? add : undefined}
        height={height}
        id={SwitchAccountOverlay.screenName}
        onClose={onClose}
        ref={this.panel}
        testID="switch-account-overlay"
        title={Localize.t('global.accounts')}
      >
        <FlatList
          contentContainerStyle={{ paddingBottom: endRoom }}
          data={this.accounts}
          keyExtractor={(_, index) => String(index)}
          ListEmptyComponent={<EmptyState text={Localize.t('account.noAccountYet')} />}
          renderItem={({ item }) => this.renderRow(item)}
          showsVerticalScrollIndicator={false}
        />
      </OverlayPanel>
    );
  }

  private renderRow(account: Account) {
    // The account may have been removed meanwhile.
    if (!account.isValid()) return null;
    // The current account gets no `onPress`, so pressing its row neither stores it again nor calls
    // `onSwitch`.
    const isCurrent = account.address === this.current;
    return (
      <AccountChoice
        account={account}
        checked={isCurrent}
        discreet={this.props.discreetMode}
        onPress={isCurrent ? undefined : () => this.choose(account)}
      >
        <AccountFact {...this.accessOf(account)} />
      </AccountChoice>
    );
  }
}
