/**
 * The assets of an account besides the native asset: its tokens, or its NFTs if the user has chosen them.
 */
import { type ComponentType, useEffect, useEffectEvent, useState } from 'react';
import { View } from 'react-native';
import { tellMissingPart } from '#/app/dialogs/missing-part';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { latePart, type PartMissing } from '#/platform/late-parts';
import { ASSETS_CATEGORY } from '#/screens/overlays/switch-asset-category/assets-category';
import type { Account } from '#/storage/models/account';
import type { Network } from '#/storage/models/network';
import { LoadingIndicator } from '#/ui/kit';
import { CategoryTitle } from './category-title';
import { styles } from './nfts-list/styles';
import { TokensList } from './tokens-list/tokens-list';
import { useStateOf } from './use-state-of';

const loadNFTsList = latePart(() => import('./nfts-list/nfts-list'));

interface AssetsListProps {
  account: Account;
  network: Network;
  discreetMode: boolean;
  /** `true` when people can add tokens, and open the settings of a token. */
  spendable: boolean;
  /** `true` for a plainer list. `undefined` until the preference is loaded. */
  experimentalUI?: boolean;
  /** A new value draws the list again, in another theme or language. The list still shows the same kind of assets. */
  timestamp?: number;
  /** Replaces the app's own screen for adding a token on networks that offer swaps. */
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
  const showTokens = ({ obstacle }: PartMissing) => {
    setCategory(ASSETS_CATEGORY.Tokens);
    tellMissingPart(obstacle);
  };
  return <LateNFTsList {...props} onChangeCategoryPress={onChangeCategoryPress} onFailure={showTokens} />;
}

/** Loads the code of the NFT list only when people open it, so that the app starts faster. */
function LateNFTsList({ onFailure, ...props }: ListOfAssetsProps & { onFailure: (failure: PartMissing) => void }) {
  const [List, setList] = useState<ComponentType<ListOfAssetsProps>>();
  const fail = useEffectEvent(onFailure);
  useEffect(() => {
    let isWanted = true;
    loadNFTsList().then(
      ({ NFTsList }) => isWanted && setList(() => NFTsList),
      (failure) => isWanted && fail(failure),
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
