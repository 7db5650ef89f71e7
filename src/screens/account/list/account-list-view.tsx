/**
 * The list of all accounts, in the order that the user has chosen.
 */
import { View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import type { Options } from '#/platform/navigation';
import { hasOutdatedCipher } from '#/screens/account/cipher-migration/outdated-cipher';
import { accessAmong } from '#/screens/components/account-access';
import { Frame } from '#/screens/components/frame';
import { followAccounts } from '#/screens/components/use-accounts';
import { BackendService } from '#/services/backend-service';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import { Button, EmptyState, Icon, RowGrip, SortableFlatList } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { AccessLine } from './access-line';
import { AccountCard } from './account-card';
import { Banner } from './banner';
import { styles } from './styles';

const logger = LoggerService.createLogger('AccountList');

const addAccount = () => Navigator.push(AppScreens.Account.Add);

export class AccountListView extends Closable<object, { reorderEnabled: boolean }> {
  static screenName = AppScreens.Account.List;
  static options: Options = { bottomTabs: { visible: false } };

  override state = { reorderEnabled: false };
  /**
   * Stays empty until the backend answers. It isn't part of the state because no row shows it:
   * `onItemPress` looks it up when people open an account.
   */
  private nativeAccountInfo: Awaited<ReturnType<typeof BackendService.getMultiAddressNativeInfo>> = {};

  override componentDidMount(): void {
    this.untilClosed(followAccounts(this.redraw));
    this.fetchNativeInfo();
  }

  /**
   * The accounts aren't in the state either. `render` reads them from the repository each time, so
   * a forced update is enough to show a change.
   */
  private redraw = (): void => this.forceUpdate();

  /**
   * Runs once, for the accounts that exist when the screen mounts. One that is added later has no
   * entry, and its settings open with `undefined`. A failure is only logged, because the list
   * works without this data.
   */
  private async fetchNativeInfo(): Promise<void> {
    try {
      const addresses = AccountRepository.getAccounts().map(({ address }) => address);
      this.nativeAccountInfo = await BackendService.getMultiAddressNativeInfo(addresses);
    } catch (failure) {
      logger.warn('getMultiAddressNativeInfo', failure);
    }
  }

  private toggleReorder = (): void => this.setState(({ reorderEnabled }) => ({ reorderEnabled: !reorderEnabled }));

  /**
   * Gets the accounts in their new order and stores each index as `order`. If people drag C to the
   * top of A, B, C, the writes are C 0, A 1 and B 2. The writes run side by side, so when one
   * fails, the others still go on.
   */
  private onAccountReorder = (accounts: Account[]): void => {
    const writes = accounts.map(({ address }, order) => AccountRepository.update({ address, order }));
    Promise.all(writes).catch((failure) => logger.error('The order was not kept', failure));
    this.redraw();
  };

  private onItemPress = (account: Account): void => {
    // The list has this handler in both modes, so a tap on a row must do nothing while people
    // sort.
    if (this.state.reorderEnabled) return;
    const nativeAccountInfo = this.nativeAccountInfo[account.address];
    Navigator.push(AppScreens.Account.Edit.Settings, { account, nativeAccountInfo });
  };

  override render() {
    // Sorting by `order` is what brings back the result of `onAccountReorder`. The spread makes a
    // plain array, which the list and `accessAmong` take.
    const accounts = [...AccountRepository.getAccounts().sorted('order')];
    return accounts.length === 0 ? this.renderEmpty() : this.renderList(accounts);
  }

  private renderEmpty() {
    return (
      <Frame
        action={{ icon: 'IconPlus', onPress: addAccount, testID: 'add-account-button' }}
        hasShapes
        testID="account-list-view"
        title={Localize.t('global.accounts')}
      >
        <View style={styles.empty}>
          <EmptyState
            button={{ icon: 'IconPlus', label: Localize.t('home.addAccount'), onPress: addAccount }}
            image="ImageFirstAccount"
            text={Localize.t('home.emptyAccountAddFirstAccount')}
          />
        </View>
      </Frame>
    );
  }

  private renderList(accounts: Account[]) {
    const { reorderEnabled } = this.state;
    // Made once per render and shared by the rows, so that the signable accounts aren't fetched
    // again for each card.
    const accessOf = accessAmong(accounts, AccountRepository.getSignableAccounts());
    // The grip takes the place of the edit button while people sort. The button does the same as a
    // tap on the row.
    const end = (account: Account) =>
      reorderEnabled ? (
        <RowGrip>
          <Icon name="IconReorderHandle" size={25} style={AppStyles.imgColorGrey} />
        </RowGrip>
      ) : (
        <Button
          icon="IconEdit"
          iconSize={17}
          label={Localize.t('global.edit')}
          light
          onPress={() => this.onItemPress(account)}
          roundedSmall
          style={styles.edit}
        />
      );
    // The icon stands for what a press does next: the check mark ends sorting, the other one
    // starts it. `as const` keeps the icon names as literal types when they are spread into
    // `action`.
    const toggle = reorderEnabled
      ? ({ icon: 'IconCheck', iconSize: 26 } as const)
      : ({ icon: 'IconReorder', iconSize: 30 } as const);
    return (
      <Frame
        action={{ ...toggle, onPress: this.toggleReorder, testID: 'reorder-button' }}
        testID="account-list-view"
        title={Localize.t('global.accounts')}
      >
        <View style={styles.content}>
          <Banner isMigrationRequired={accounts.some(hasOutdatedCipher)} reorderEnabled={reorderEnabled} />
          <View style={styles.list}>
            <SortableFlatList
              contentContainerStyle={styles.rows}
              dataSource={accounts}
              itemHeight={AccountCard.Height}
              keyExtractor={({ address }) => `account-${address}`}
              onDataChange={this.onAccountReorder}
              onItemPress={this.onItemPress}
              renderItem={({ item }) => (
                <AccountCard account={item} end={end(item)} style={styles.account}>
                  <AccessLine account={item} accessOf={accessOf} />
                </AccountCard>
              )}
              separatorHeight={10}
              sortable={reorderEnabled}
              testID="account-list"
            />
          </View>
        </View>
      </Frame>
    );
  }
}
