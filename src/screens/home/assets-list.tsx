/**
 * What the account owns besides the native asset: its tokens or, if the user chooses so, its NFTs.
 */
import { type ComponentType, useState } from 'react';
import { Toast } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens, ErrorMessages } from '#/base/constants';
import { ASSETS_CATEGORY } from '#/screens/overlays/switch-asset-category/assets-category';
import type { Account } from '#/storage/models/account';
import type { Network } from '#/storage/models/network';
import { TokensList } from './tokens-list/tokens-list';

export interface AssetsListProps {
  account: Account;
  network: Network;
  discreetMode: boolean;
  /** Its tokens can be acted on. */
  spendable: boolean;
  /** A plainer list. Nothing as long as nobody knows whether it is wanted. */
  experimentalUI?: boolean;
  /** Takes the place of the app's own way to add a token, where the network offers swaps. */
  addTokenPress?: () => void;
}

export interface ListOfAssetsProps extends AssetsListProps {
  onChangeCategoryPress: () => void;
}

type Lists = Record<ASSETS_CATEGORY, ComponentType<ListOfAssetsProps> | undefined>;

/** The start has no time for the second one. */
const lists: Lists = { Tokens: TokensList, NFTs: undefined };

export function AssetsList(props: AssetsListProps) {
  const [category, setCategory] = useState<ASSETS_CATEGORY>(ASSETS_CATEGORY.Tokens);

  const onAssetCategoryChange = async (chosen: ASSETS_CATEGORY) => {
    try {
      lists.NFTs ??= (await import('./nfts-list/nfts-list')).NFTsList;
      setCategory(chosen);
    } catch {
      Toast(ErrorMessages.partMissing);
    }
  };
  const onChangeCategoryPress = () =>
    Navigator.showOverlay(AppScreens.Overlay.SwitchAssetCategory, {
      selected: category,
      onSelect: onAssetCategoryChange,
    });

  const List = lists[category];
  return List ? <List {...props} onChangeCategoryPress={onChangeCategoryPress} /> : null;
}
