/**
 * The native asset with its reserve, and the account's tokens in the order that the user has chosen.
 */
import { AccessibilityInfo, View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { NetworkService } from '#/ledger/network/network-service';
import { ResultCount } from '#/screens/components/result-count';
import { useTokenUpdates } from '#/screens/components/use-token-updates';
import type { ListOfAssetsProps } from '#/screens/home/assets-list';
import { LoadingAssets } from '#/screens/home/loading-assets';
import { useStateOf } from '#/screens/home/use-state-of';
import type { TrustLine } from '#/storage/models/trust-line';
import { TrustLineRepository } from '#/storage/repositories';
import { SortableFlatList } from '#/ui/kit';
import { arrange, type Filters, getFilteredList, isActive } from './lines';
import { ListEmpty } from './list-empty';
import { ListFilter } from './list-filter';
import { ListHeader } from './list-header';
import { NativeItem } from './native-item';
import { styles } from './styles';
import { MoveToTop, TokenItem } from './token-item';

const logger = LoggerService.createLogger('TokensList');

/**
 * `order` is also the switch between two modes. While it is `undefined`, the rows come from the
 * filters and a press can open a token's settings. While it holds ids, the rows follow them, and
 * dragging or `moveToTop` replaces them until `saveTokensOrder` stores the result.
 */
export function TokensList({ account, network, discreetMode, spendable, experimentalUI, ...props }: ListOfAssetsProps) {
  const [filters, setFilters] = useStateOf<Filters>(account.address, {});
  /** The ids in the order that the user is making. `undefined` while he isn't sorting. */
  const [order, setOrder] = useStateOf<string[] | undefined>(account.address, undefined);
  useTokenUpdates();

  // Sorts by the field that `saveTokensOrder` writes. Without `lines`, the list is just empty.
  const tokens = [...(account.lines?.sorted('order') ?? [])];
  // A filter doesn't count when there are no tokens at all, so that `renderEmptyList` can still
  // explain the empty list.
  const isFiltered = tokens.length > 0 && isActive(filters);
  // Filters play no part while the user sorts, so that each token has a row and gets a place when
  // the order is saved.
  const rows = order ? arrange(tokens, order) : getFilteredList(tokens, filters);
  const reorderEnabled = order !== undefined;

  const startReordering = () => {
    // The filter bar disappears during sorting and comes back with an empty text field, because it
    // isn't given the old text. A text kept here would go on hiding tokens unseen.
    setFilters({});
    // Starts from `tokens` rather than `rows`, which may still be filtered at this moment.
    setOrder(idsOf(tokens));
  };
  const moveToTop = ({ id }: TrustLine) => {
    // With rows a, b and c, moving c gives c, a, b. Building on `rows` instead of `order` takes in
    // tokens that arrived during sorting and drops the ids of those that have gone.
    setOrder([id, ...idsOf(rows).filter((other) => other !== id)]);
    // Tells users of a screen reader the new place, such as `1 / 4` in a list of four. A move
    // doesn't change the number of rows.
    AccessibilityInfo.announceForAccessibility(`1 / ${rows.length}`);
  };
  const saveTokensOrder = () => {
    // Each row's index becomes its stored order, starting at 0, including rows that arrived during
    // sorting.
    Promise.all(rows.map(({ id }, place) => TrustLineRepository.update({ id, order: place }))).catch((failure) =>
      logger.error('saveTokensOrder', failure),
    );
    // Ends sorting at once, without waiting for the updates. A failed update is only logged.
    setOrder(undefined);
  };

  const onTokenItemPress = (token: TrustLine) =>
    Navigator.showOverlay(AppScreens.Overlay.TokenSettings, { token, account });
  const onTokenAddButtonPress = () => {
    // The parent's handler is used only if the network has a swap and the parent has passed one.
    // Otherwise the overlay for adding a token opens.
    if (NetworkService.hasSwap() && props.addTokenPress) props.addTokenPress();
    else Navigator.showOverlay(AppScreens.Overlay.AddToken, { account });
  };

  const renderEmptyList = () => {
    // The account does have tokens here, but none matches the filters, so the explanation for an
    // account without tokens would be wrong.
    if (isFiltered) return null;
    // Before the lines have been read, an empty list doesn't prove that the account has no tokens.
    if (account.getDetails()?.hasReadLines) return <ListEmpty />;
    return (
      <View style={AppStyles.paddingHorizontalSml}>
        <LoadingAssets failure={Localize.t('asset.unableToLoadListOfTokens')} />
      </View>
    );
  };

  return (
    <View style={styles.container} testID="token-list-container">
      <ListHeader
        onReorderSavePress={saveTokensOrder}
        onTitlePress={props.onChangeCategoryPress}
        onTokenAddPress={onTokenAddButtonPress}
        reorderEnabled={reorderEnabled}
        showTokenAddButton={spendable}
      />
      {reorderEnabled ? null : (
        <View style={styles.filterBox}>
          {experimentalUI === false ? (
            <ListFilter
              filters={filters}
              key={account.address}
              onFilterChange={setFilters}
              onReorderPress={startReordering}
            />
          ) : null}
        </View>
      )}
      <ResultCount search={isFiltered && JSON.stringify(filters)} sections={[{ data: rows }]} />
      <NativeItem
        account={account}
        discreetMode={discreetMode}
        network={network}
        onPress={() => Navigator.showOverlay(AppScreens.Overlay.ExplainBalance, { account })}
        reorderEnabled={reorderEnabled}
      />
      <View style={styles.list}>
        <SortableFlatList
          contentContainerStyle={AppStyles.listContent}
          dataSource={rows}
          itemHeight={TokenItem.Height}
          key={account.address}
          keyExtractor={({ id }) => `token-${id}`}
          onDataChange={(items) => setOrder(idsOf(items))}
          onItemPress={spendable && !reorderEnabled ? onTokenItemPress : undefined}
          renderEmptyList={renderEmptyList}
          renderButton={({ item, index }) =>
            reorderEnabled && index > 0 ? <MoveToTop onPress={() => moveToTop(item)} /> : null
          }
          renderItem={({ item }) => (
            <TokenItem
              discreetMode={discreetMode}
              reorderEnabled={reorderEnabled}
              saturate={experimentalUI}
              token={item}
            />
          )}
          sortable={reorderEnabled}
        />
      </View>
    </View>
  );
}

/**
 * Ids are enough to remember an order, and `arrange` matches them with the current records at each
 * render.
 */
const idsOf = (lines: TrustLine[]) => lines.map(({ id }) => id);
