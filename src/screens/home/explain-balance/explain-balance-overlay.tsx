/**
 * Explains why an account can't spend all of its native asset: how much the ledger reserves, and for what.
 */
import { Component } from 'react';
import { FlatList, Text, View } from 'react-native';
import { AppSizes, AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { NetworkService } from '#/ledger/network/network-service';
import { CalculateAvailableBalance } from '#/ledger/network/reserve';
import { BigNumber } from '#/platform/decimal';
import type { Options } from '#/platform/navigation';
import { TokenAvatar } from '#/screens/components/token-avatar/token-avatar';
import { useTokenUpdates } from '#/screens/components/use-token-updates';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import { Caption, Card, IconTile, InfoMessage, ListRow, LoadingIndicator, OverlayPanel } from '#/ui/kit';
import { type ReserveRow, reserveRows } from './reserve-rows';
import { styles } from './styles';
import { useOwned } from './use-owned';

interface ExplainBalanceOverlayProps {
  account: Account;
}

/**
 * Supplies only the panel. The content is a function component of its own, because it needs hooks,
 * which a class can't call.
 */
export class ExplainBalanceOverlay extends Component<ExplainBalanceOverlayProps> {
  static screenName = AppScreens.Overlay.ExplainBalance;
  static options: Options = { statusBar: { visible: true, style: 'light' }, topBar: { visible: false } };

  override render() {
    return (
      <OverlayPanel
        button={{ label: Localize.t('global.close') }}
        height={AppSizes.heightPercentageToDP(88)}
        id={ExplainBalanceOverlay.screenName}
        testID="explain-balance-overlay"
        title={Localize.t('global.balance')}
      >
        <Explanation account={this.props.account} />
      </OverlayPanel>
    );
  }
}

/**
 * Combines the stored account with the objects that `useOwned` loads. Balances and the total need
 * only the stored values, so they appear at once, and the single rows follow when loading ends.
 */
function Explanation({ account }: ExplainBalanceOverlayProps) {
  // If the first load fails, `isLoading` still ends and `owned` stays empty. `reserveRows` then
  // puts all reserves that aren't for tokens into its row for the rest, so the rows still add up.
  const { isLoading, ...owned } = useOwned(account);
  useTokenUpdates();
  const { BaseReserve, OwnerReserve } = NetworkService.getNetworkReserve();
  // Decimal arithmetic avoids the rounding errors of plain numbers, with which 0.2 × 3 gives
  // 0.6000000000000001.
  const ownerReserve = (count: number) => new BigNumber(OwnerReserve).times(count);
  // `renderItem` recognizes this row by identity. That works because the list data and
  // `renderItem` are created in the same render as this object.
  const total: ReserveRow = { key: 'total', icon: 'IconLock', label: Localize.t('global.totalReserved') };

  // With a base reserve of 1, an owner reserve of 0.2 and an owner count of 3, the total is 1.6. A
  // row with a count of 2 shows 0.4, and the account's own row, which has no count, shows the base
  // reserve of 1.
  return (
    <>
      <Text style={[AppStyles.p, styles.explanation]}>
        {Localize.t('home.nativeAssetYouOwnVsYourSpendableBalance', { nativeAsset: NetworkService.getNativeAsset() })}
      </Text>
      <FlatList
        bounces={false}
        contentContainerStyle={AppStyles.paddingBottomSml}
        data={isLoading ? [total] : [total, ...reserveRows(account, owned)]}
        keyExtractor={({ key }) => key}
        ListFooterComponent={isLoading ? <LoadingIndicator style={AppStyles.paddingVerticalSml} /> : null}
        ListHeaderComponent={<Balances account={account} />}
        renderItem={({ item }) =>
          item === total ? (
            <Row
              amount={Localize.formatNumber(ownerReserve(account.ownerCount).plus(BaseReserve))}
              isTotal
              row={total}
            />
          ) : (
            <Row amount={Localize.formatNumber(item.count ? ownerReserve(item.count) : BaseReserve, 2)} row={item} />
          )
        }
        showsVerticalScrollIndicator={false}
        // Keeps the row with the total in sight. The header has the index 0.
        stickyHeaderIndices={[1]}
        style={AppStyles.flex1}
        // Without this, people couldn't scroll the list with the keyboard.
        tabIndex={0}
      />
    </>
  );
}

/**
 * Serves as the header of the list, so it scrolls away while the total stays in sight. Its last
 * caption is the heading for the rows that follow. An account that can't sign still gets its
 * available amount, with a warning above it.
 */
function Balances({ account }: ExplainBalanceOverlayProps) {
  return (
    <>
      <Caption label={Localize.t('account.accountBalance')} />
      <NativeAmount isGrey value={account.balance} />
      <Caption isSection label={Localize.t('account.availableForSpending')} />
      {AccountRepository.isSignable(account) ? null : (
        <InfoMessage
          containerStyle={styles.warning}
          label={Localize.t('account.readOnlyAccountSpendableBalanceWarning')}
          type="error"
        />
      )}
      <NativeAmount value={CalculateAvailableBalance(account, true)} />
      <Caption isSection label={Localize.t('global.reservedOnLedger')} />
    </>
  );
}

function NativeAmount({ value, isGrey }: { value: number; isGrey?: boolean }) {
  // Without `isGrey` this is no style at all, which React Native skips in a list of styles. It
  // stands last in both lists below, so that it wins over the colour in `nativeAmount`.
  const color = isGrey && styles.grey;
  return (
    <Card style={styles.native}>
      <TokenAvatar size={30} token="Native" />
      <Text style={[AppStyles.pbold, color]}>{NetworkService.getNativeAsset()}</Text>
      <Text adjustsFontSizeToFit numberOfLines={1} style={[styles.nativeAmount, color]}>
        {Localize.formatNumber(value)}
      </Text>
    </Card>
  );
}

/**
 * Expects a row with either an icon or a token, and the icon wins if both are set. The amount
 * arrives as finished text, because the total and the other rows are calculated and formatted
 * differently.
 */
function Row({ row, amount, isTotal }: { row: ReserveRow; amount: string; isTotal?: boolean }) {
  // The note is nested in the label's text, so both share one line and are shortened together.
  const { icon, token, label, note } = row;
  return (
    <ListRow
      picture={
        <View style={styles.picture}>
          {icon ? (
            <IconTile iconStyle={isTotal && AppStyles.imgColorPrimary} name={icon} size={32} />
          ) : (
            <TokenAvatar border size={32} token={token} />
          )}
        </View>
      }
      style={[styles.row, isTotal && styles.total]}
      testID={`reserve-${row.key}`}
      title={
        <Text numberOfLines={1} style={[AppStyles.subtext, isTotal && AppStyles.bold, AppStyles.flexShrink1]}>
          {label}
          {note ? <Text style={styles.note}>{` ${note}`}</Text> : null}
        </Text>
      }
    >
      <Text style={[AppStyles.subtext, isTotal ? AppStyles.monoBold : AppStyles.mono]}>{amount}</Text>
    </ListRow>
  );
}
