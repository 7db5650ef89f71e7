/**
 * What the account owns besides the native asset: its tokens or, if the user chooses so, its NFTs.
 */
import { type ComponentType, useState } from 'react';
import { Toast } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { ASSETS_CATEGORY } from '#/screens/overlays/switch-asset-category/assets-category';
import type { Account } from '#/storage/models/account';
import type { Network } from '#/storage/models/network';
import { TokensList } from './tokens-list/tokens-list';

interface AssetsListProps {
  account: Account;
  network: Network;
  discreetMode: boolean;
  /** Its tokens can be acted on. */
  spendable: boolean;
  /** A plainer list. Nothing as long as nobody knows whether it is wanted. */
  experimentalUI?: boolean;
  /** A new one draws the list anew, in another theme or language. What is listed stays. */
  timestamp?: number;
  /** Takes the place of the app's own way to add a token, where the network offers swaps. */
  addTokenPress?: () => void;
}

export interface ListOfAssetsProps extends AssetsListProps {
  onChangeCategoryPress: () => void;
}

/** The start has no time for the second one. */
const lists: Record<ASSETS_CATEGORY, () => Promise<ComponentType<ListOfAssetsProps>>> = {
  Tokens: async () => TokensList,
  NFTs: async () => (await import('./nfts-list/nfts-list')).NFTsList,
};

interface Shown {
  category: ASSETS_CATEGORY;
  List: ComponentType<ListOfAssetsProps>;
}

export function AssetsList(props: AssetsListProps) {
  const [{ category, List }, show] = useState<Shown>({ category: ASSETS_CATEGORY.Tokens, List: TokensList });

  const onAssetCategoryChange = async (chosen: ASSETS_CATEGORY) => {
    try {
      show({ category: chosen, List: await lists[chosen]() });
    } catch {
      Toast(Localize.t('errors.unableToLoadScreen'));
    }
  };
  const onChangeCategoryPress = () =>
    Navigator.showOverlay(AppScreens.Overlay.SwitchAssetCategory, {
      selected: category,
      onSelect: onAssetCategoryChange,
    });

  return <List {...props} key={props.timestamp} onChangeCategoryPress={onChangeCategoryPress} />;
}
