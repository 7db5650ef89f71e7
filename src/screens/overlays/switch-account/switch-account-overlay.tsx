/**
 * Lets people choose the account that the app uses.
 */
import { Component, createRef } from 'react';
import { FlatList, Text, View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppFonts, AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import type { Options } from '#/platform/navigation';
import { accessAmong } from '#/screens/components/account-access';
import { shownAddress } from '#/screens/components/shown-address';
import type { Account } from '#/storage/models/account';
import { AccountRepository, CoreRepository } from '#/storage/repositories';
import { AddressText, ChoiceRow, choicePanelSize, EmptyState, Icon, OverlayPanel } from '#/ui/kit';

interface SwitchAccountOverlayProps {
  /** Shows dots in place of the addresses. */
  discreetMode?: boolean;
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
  private readonly accessOf = accessAmong(this.accounts, AccountRepository.getSignableAccounts());
  private readonly current = CoreRepository.getDefaultAccount()?.address;

  private choose = (account: Account): void => {
    CoreRepository.setDefaultAccount(account);
    this.props.onSwitch?.(account);
    this.panel.current?.close();
  };

  private addAccount = (): void => {
    this.panel.current?.close(() => Navigator.push(AppScreens.Account.Add));
  };

  override render() {
    const { showAddAccountButton, onClose } = this.props;
    const { height, endRoom } = choicePanelSize(this.accounts.length);
    const add = { label: Localize.t('home.addAccount'), icon: 'IconPlus', onPress: this.addAccount } as const;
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
    const isCurrent = account.address === this.current;
    const { text, icon } = this.accessOf(account);
    return (
      <ChoiceRow
        checked={isCurrent}
        label={account.label}
        onPress={isCurrent ? undefined : () => this.choose(account)}
        testID={`account-${account.address}`}
      >
        <AddressText>{shownAddress(account.address, this.props.discreetMode)}</AddressText>
        <View style={styles.access}>
          <Icon name={icon} size={11} style={AppStyles.imgColorGrey} />
          <Text numberOfLines={1} style={styles.accessText}>
            {text}
          </Text>
        </View>
      </ChoiceRow>
    );
  }
}

const styles = StyleService.create({
  access: { flexDirection: 'row', alignItems: 'center', gap: 5, marginTop: 2 },
  accessText: {
    flexShrink: 1,
    fontFamily: AppFonts.base.family,
    fontSize: AppFonts.subtext.size * 0.9,
    color: '$textSecondary',
  },
});
