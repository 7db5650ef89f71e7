/**
 * The first tab: what the selected account owns on the selected network, and what people can do with it. All data come
 * from the database. Whenever the screen appears, it asks the ledger for changes, which arrive as updates of the
 * database.
 */

import { PureComponent } from 'react';
import { Image, Text, View } from 'react-native';
import { StyleService } from '#/app/theme';
import { TangemSdk } from '#/base/card';
import { AppScreens } from '#/base/constants';
import { listen } from '#/base/listen';
import { Localize } from '#/base/localize';
import { Preferences } from '#/base/preferences';
import { NetworkService } from '#/ledger/network/network-service';
import { afterInteractions } from '#/platform/interactions';
import { Navigation } from '#/platform/navigation';
import { AccountSwitchElement } from '#/screens/components/account-switch-element/account-switch-element';
import { NetworkSwitchButton } from '#/screens/components/network-switch-button/network-switch-button';
import { followSettings } from '#/screens/components/use-setting';
import { AccountService } from '#/services/account-service';
import type { Account } from '#/storage/models/account';
import type { Core } from '#/storage/models/core';
import { AccountRepository, CoreRepository, ProfileRepository } from '#/storage/repositories';
import { BackgroundShapes, UnseenHeading } from '#/ui/kit';
import { AccountActions } from './account-actions';
import { AssetsList } from './assets-list';
import { BackupWarning } from './backup-warning';
import { InactiveAccount } from './inactive-account/inactive-account';
import { LoadingAssets } from './loading-assets';
import { openTokensKiplet } from './own-kiplets';
import { styles } from './styles';
import { Welcome } from './welcome';

interface HomeViewProps {
  /** Changes with the theme and the language, so that the lists are drawn again. */
  timestamp?: number;
}

/** The settings that the screen shows. Only their changes draw it again. */
const shownSettings = ['account', 'network', 'developerMode', 'discreetMode'] as const;

interface State extends Pick<Core, (typeof shownSettings)[number]> {
  isSignable: boolean;
  /** `true` when the app can sign for the account, and it has a balance and isn't hidden. */
  isSpendable: boolean;
  canSwap: boolean;
  /** `undefined` until the preference is loaded. */
  experimentalUI?: boolean;
}

function readWallet(): Omit<State, 'experimentalUI'> {
  const { account, network, developerMode, discreetMode } = CoreRepository.getSettings();
  const isCurrent = ({ address }: Account) => address === account?.address;
  const isSignable = AccountRepository.getSignableAccounts().some(isCurrent);
  return {
    account: account?.isValid() ? account : undefined,
    network,
    developerMode,
    discreetMode,
    isSignable,
    isSpendable: AccountRepository.getSpendableAccounts().some(isCurrent),
    canSwap: isSignable && NetworkService.hasSwap(),
  };
}

export class HomeView extends PureComponent<HomeViewProps, State> {
  static screenName = AppScreens.TabBar.Home;

  override state: State = readWallet();
  private stopListening: (() => void)[] = [];

  override componentDidMount(): void {
    const binding = Navigation.events().bindComponent(this);
    this.stopListening = [
      () => binding.remove(),
      followSettings(shownSettings, this.redraw),
      listen(AccountRepository, 'accountUpdate', this.onAccountUpdate),
      listen(AccountRepository, 'accountRemove', this.update),
      // The profile tells on which networks people can swap.
      listen(ProfileRepository, 'profileUpdate', this.update),
    ];
    this.readPreference();
  }

  override componentWillUnmount(): void {
    for (const stop of this.stopListening) stop();
    TangemSdk.stopSession().catch(() => {});
  }

  /** Runs each time the screen appears. */
  componentDidAppear(): void {
    this.update();
    afterInteractions(() => {
      const { account } = this.state;
      if (account?.isValid() && NetworkService.isConnected()) AccountService.updateAccountsDetails([account.address]);
    });
  }

  private readonly update = (): void => this.setState(readWallet());

  /** Draws the screen even if the records are the same objects as before, because their content may have changed. */
  private readonly redraw = (): void => {
    this.update();
    this.forceUpdate();
  };

  private readonly onAccountUpdate = ({ address }: Account): void => {
    if (address === this.state.account?.address) this.redraw();
  };

  private async readPreference(): Promise<void> {
    const preference = await Preferences.get('EXPERIMENTAL_SIMPLICITY_UI').catch(() => undefined);
    this.setState({ experimentalUI: preference === 'true' });
  }

  override render() {
    const { account, network } = this.state;
    if (!account || !network) return <Welcome />;
    const isEmpty = account.balance === 0;
    return (
      <View style={styles.container} testID="home-tab-view">
        {isEmpty ? <BackgroundShapes style={styles.shapes} /> : null}
        <UnseenHeading>{Localize.t('global.home')}</UnseenHeading>
        <View style={styles.header}>
          <Image source={StyleService.getImage('KelvoLogo')} style={styles.logo} />
          <NetworkSwitchButton developerMode={this.state.developerMode} />
        </View>
        {this.renderNode()}
        <BackupWarning account={account} />
        <AccountSwitchElement account={account} discreet={this.state.discreetMode} noPadding showAddAccountButton />
        <AccountActions account={account} {...this.state} />
        {this.renderAssets(account)}
      </View>
    );
  }

  private renderNode() {
    const { network, developerMode, experimentalUI } = this.state;
    if (!developerMode || experimentalUI !== false) return null;
    return (
      <Text adjustsFontSizeToFit numberOfLines={1} style={styles.node}>
        {`${Localize.t('global.connectedTo')} ${network?.defaultNode?.endpoint ?? ''}`}
      </Text>
    );
  }

  private renderAssets(account: Account) {
    const { network, discreetMode, isSpendable, experimentalUI } = this.state;
    // The app doesn't have the account's data on this network yet.
    if (!network || !account.getDetails()) {
      const key = `${account.address}.${network?.key}`;
      return <LoadingAssets failure={Localize.t('account.unableGetAccountInfo')} key={key} />;
    }
    if (account.balance === 0) return <InactiveAccount account={account} />;
    return (
      <AssetsList
        account={account}
        addTokenPress={openTokensKiplet}
        discreetMode={discreetMode}
        experimentalUI={experimentalUI}
        network={network}
        spendable={isSpendable}
        timestamp={this.props.timestamp}
      />
    );
  }
}
