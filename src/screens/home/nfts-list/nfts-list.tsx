/**
 * The NFTs that the account has on the selected network.
 */
import { useRef, useState } from 'react';
import { FlatList, RefreshControl, View } from 'react-native';
import { AppSizes, AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { ResultCount } from '#/screens/components/result-count';
import type { ListOfAssetsProps } from '#/screens/home/assets-list';
import { CategoryTitle } from '#/screens/home/category-title';
import { openTokenInfoKiplet } from '#/screens/home/own-kiplets';
import { EmptyState, InfoMessage, LoadingIndicator, SearchBar } from '#/ui/kit';
import { findNFTs } from './find-nfts';
import { ListItem } from './list-item';
import { styles } from './styles';
import { type NFT, useNFTs } from './use-nfts';

/**
 * The filter text is kept here and not in List, because the key makes List start afresh when the
 * network changes. NFTs of the former network are thus not carried over in its state, while the
 * typed text stays.
 */
export function NFTsList({ account, network, onChangeCategoryPress }: ListOfAssetsProps) {
  const [filterText, setFilterText] = useState('');
  const searchBar = useRef<SearchBar>(null);
  return (
    <View style={AppStyles.flex1} testID="nft-list-container">
      <CategoryTitle onPress={onChangeCategoryPress} title={Localize.t('global.nfts')} />
      <SearchBar
        clearButtonVisibility="focus"
        containerStyle={styles.search}
        height={AppSizes.heightPercentageToDP(4.5)}
        iconSize={15}
        onChangeText={setFilterText}
        onClearButtonPress={() => searchBar.current?.blur()}
        placeholder={Localize.t('global.filter')}
        ref={searchBar}
      />
      <List address={account.address} filterText={filterText} key={network.key} />
    </View>
  );
}

/**
 * The NFTs go from useNFTs through findNFTs into the FlatList. Both lists matter below:
 * `dataSource` is what is drawn, while `nfts` tells whether the account has something at all.
 */
function List({ address, filterText }: { address: string; filterText: string }) {
  const { nfts, state, load } = useNFTs(address);
  // True just while people wait for a refresh that they pulled. Loads that useNFTs starts after a
  // transaction or a gap don't show the spinner.
  const [isPulled, setIsPulled] = useState(false);
  const dataSource = findNFTs(nfts, filterText);
  // Chosen by the state of the ledger's answer, and used when `nfts` itself is empty. If the
  // account has 12 NFTs and the filter matches none, `dataSource` is empty but none of these views
  // appears.
  const empty = {
    loading: <LoadingIndicator style={styles.loading} />,
    complete: <ListEmpty />,
    failed: <Failure onRetry={load} />,
  };
  // The promise of `load` covers the ids from the ledger and not the details from the backend. The
  // spinner can therefore stop while new rows still pulse and wait for their names.
  const refresh = async () => {
    setIsPulled(true);
    await load();
    setIsPulled(false);
  };
  // Equal row heights let the FlatList find a row without drawing those before it: index 2 gives
  // an offset of twice ListItem.Height.
  const getItemLayout = (_: unknown, index: number) => ({
    index,
    length: ListItem.Height,
    offset: index * ListItem.Height,
  });
  // Rows get `nfts.length` and not the filtered count, so filtering doesn't change the pause
  // between pulses.
  return (
    <FlatList<NFT>
      contentContainerStyle={[AppStyles.listContent, styles.content]}
      data={dataSource}
      getItemLayout={getItemLayout}
      keyExtractor={({ token }) => `nfToken-${token}`}
      ListEmptyComponent={nfts.length === 0 && !isPulled ? empty[state] : null}
      ListHeaderComponent={<ResultCount search={nfts.length > 0 && filterText} sections={[{ data: dataSource }]} />}
      refreshControl={<RefreshControl onRefresh={refresh} refreshing={isPulled} />}
      renderItem={({ item, index }) => (
        <ListItem {...item} index={index} onPress={() => openTokenInfoKiplet(item.token)} totalTokens={nfts.length} />
      )}
      style={styles.list}
    />
  );
}

const ListEmpty = () => (
  <View testID="tokens-list-empty-view">
    <InfoMessage label={Localize.t('home.youDonNotHaveNFTokens')} type="warning" />
  </View>
);

/** Shown when the NFTs can't be loaded. An empty list would say that the account has none. */
const Failure = ({ onRetry }: { onRetry: () => void }) => (
  <EmptyState
    button={{ label: Localize.t('global.tryAgain'), light: true, onPress: onRetry }}
    text={Localize.t('account.unableToFetchAccountNFTokens')}
  />
);
