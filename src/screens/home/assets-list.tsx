/**
 * What the account owns besides the native asset: its tokens or, if the user chooses so, its NFTs.
 */
import { type ComponentType, useEffect, useEffectEvent, useState } from 'react';
import { View } from 'react-native';
import { Toast } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { ASSETS_CATEGORY } from '#/screens/overlays/switch-asset-category/assets-category';
import type { Account } from '#/storage/models/account';
import type { Network } from '#/storage/models/network';
import { LoadingIndicator } from '#/ui/kit';
import { CategoryTitle } from './category-title';
import { styles } from './nfts-list/styles';
import { TokensList } from './tokens-list/tokens-list';
import { useStateOf } from './use-state-of';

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

export function AssetsList(props: AssetsListProps) {
  const [category, setCategory] = useStateOf<ASSETS_CATEGORY>(props.account.address, ASSETS_CATEGORY.Tokens);
  const onChangeCategoryPress = () =>
    Navigator.showOverlay(AppScreens.Overlay.SwitchAssetCategory, { selected: category, onSelect: setCategory });

  if (category === ASSETS_CATEGORY.Tokens) {
    return <TokensList {...props} key={props.timestamp} onChangeCategoryPress={onChangeCategoryPress} />;
  }
  const showTokens = () => {
    setCategory(ASSETS_CATEGORY.Tokens);
    Toast(Localize.t('errors.unableToLoadScreen'));
  };
  return <LateNFTsList {...props} onChangeCategoryPress={onChangeCategoryPress} onFailure={showTokens} />;
}

/** The start has no time for its code. */
function LateNFTsList({ onFailure, ...props }: ListOfAssetsProps & { onFailure: () => void }) {
  const [List, setList] = useState<ComponentType<ListOfAssetsProps>>();
  const fail = useEffectEvent(onFailure);
  useEffect(() => {
    let isWanted = true;
    import('./nfts-list/nfts-list').then(
      ({ NFTsList }) => isWanted && setList(() => NFTsList),
      () => isWanted && fail(),
    );
    return () => {
      isWanted = false;
    };
  }, []);

  if (List) return <List {...props} key={props.timestamp} />;
  return (
    <View style={AppStyles.flex1}>
      <CategoryTitle onPress={props.onChangeCategoryPress} title={Localize.t('global.nfts')} />
      <LoadingIndicator style={styles.loading} />
    </View>
  );
}
