/**
 * Lets people choose one of the given assets of an account.
 */
import { Component, createRef } from 'react';
import { FlatList, View } from 'react-native';
import { AppSizes, AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import type { Options } from '#/platform/navigation';
import { CurrencyItem, type HeldAsset } from '#/screens/components/currency-item/currency-item';
import { useAnnouncement } from '#/screens/components/use-announcement';
import type { Account } from '#/storage/models/account';
import { Button, Caption, ChoiceRow, InfoMessage, OverlayPanel, SearchBar } from '#/ui/kit';
import { findAssets } from './find-assets';

interface SelectCurrencyOverlayProps {
  account?: Account;
  /**
   * Searched but not sorted here, so people see the caller's order. An asset is either a plain
   * string or an object with an `id`.
   */
  currencies: readonly HeldAsset[];
  selectedItem?: HeldAsset;
  onSelect?: (asset: HeldAsset) => void;
  onClose?: () => void;
}

/**
 * A string asset is its own id. The result is undefined only if there is no asset or the object
 * has no id.
 */
const idOf = (asset?: HeldAsset) => (typeof asset === 'string' ? asset : asset?.id);

/**
 * Typing changes `filter`, and each render searches the full list from the props again, so
 * deleting letters brings assets back. A blank filter shows them all.
 */
export class SelectCurrencyOverlay extends Component<SelectCurrencyOverlayProps, { filter: string }> {
  static screenName = AppScreens.Overlay.SelectCurrency;
  static options: Options = { statusBar: { visible: true, style: 'light' } };

  override state = { filter: '' };
  private readonly panel = createRef<OverlayPanel>();
  /**
   * The search bar isn't given a value, so it holds its own text. The clear button has to go
   * through this ref, as resetting `filter` alone would leave the typed words in the field.
   */
  private readonly search = createRef<SearchBar>();

  private choose = (asset: HeldAsset): void => {
    // Gets the asset itself and not its id, so the caller can tell a string from an object.
    this.props.onSelect?.(asset);
    this.panel.current?.close();
  };

  override render() {
    const { account, currencies, selectedItem, onClose } = this.props;
    return (
      <OverlayPanel
        button={{ label: Localize.t('global.cancel') }}
        height={AppSizes.heightPercentageToDP(90)}
        id={SelectCurrencyOverlay.screenName}
        onClose={onClose}
        ref={this.panel}
        testID="select-currency-overlay"
        title={Localize.t('global.assets')}
      >
        <SearchBar
          onChangeText={(filter) => this.setState({ filter })}
          placeholder={Localize.t('global.searchTokens')}
          ref={this.search}
        />
        <FlatList
          contentContainerStyle={AppStyles.paddingVerticalSml}
          data={findAssets(currencies, this.state.filter)}
          keyExtractor={(asset) => String(idOf(asset))}
          ListEmptyComponent={<NothingFound onClear={() => this.search.current?.clearText()} />}
          renderItem={({ item }) => {
            // The kinds are compared as well as the ids: a string "XRP" doesn't match an object
            // whose id happens to be "XRP". With nothing selected, the kind is "undefined", which
            // no asset has, so no row is checked.
            const isSelected = typeof item === typeof selectedItem && idOf(item) === idOf(selectedItem);
            return (
              <ChoiceRow checked={isSelected} onPress={() => this.choose(item)} testID={`asset-${idOf(item)}`}>
                <CurrencyItem account={account} item={item} selected={isSelected} />
              </ChoiceRow>
            );
          }}
          showsVerticalScrollIndicator={false}
          style={AppStyles.flex1}
        />
      </OverlayPanel>
    );
  }
}

/**
 * A component of its own because `useAnnouncement` is a hook, which a class can't call in
 * `render`. It appears whenever the list has no rows, so also if the caller passed no assets.
 */
function NothingFound({ onClear }: { onClear: () => void }) {
  const text = Localize.t('send.noSearchResult');
  useAnnouncement(text);
  const clear = <Button label={Localize.t('global.clearSearch')} light onPress={onClear} roundedMini />;
  return (
    <View style={AppStyles.gapExtraSml}>
      <Caption action={clear} label={Localize.t('send.searchResults')} />
      <InfoMessage label={text} type="warning" />
    </View>
  );
}
