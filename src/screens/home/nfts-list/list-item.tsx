/**
 * One NFT. Its row pulses until the name has arrived.
 */
import { Animated, Text } from 'react-native';
import { AppSizes, StyleService } from '#/app/theme';
import { Localize } from '#/base/localize';
import { Truncate } from '#/base/strings';
import { AddressText, Avatar, ListRow } from '#/ui/kit';
import { usePicture } from '#/ui/kit/use-picture';
import { styles } from './styles';
import { useArrival } from './use-arrival';
import type { NFT } from './use-nfts';

interface ListItemProps extends NFT {
  /**
   * The position among the rows that the filter leaves, which sets how long the row's animation is
   * delayed.
   */
  index: number;
  /** The number of all NFTs of the account, including those that the filter hides. */
  totalTokens: number;
  onPress: () => void;
}

export function ListItem({ token, name, image, index, totalTokens, onPress }: ListItemProps) {
  // An empty name counts as arrived: the row stops pulsing, can be pressed and shows the text for
  // a missing name. While the name is undefined, a grey bar stands in its place and the row can't
  // be pressed.
  const hasName = name !== undefined;
  const opacity = useArrival(hasName, index, totalTokens);
  const hasPicture = usePicture(image);
  const picture = image && hasPicture ? { uri: image } : StyleService.getImage('ImageBlankNFT');
  return (
    <Animated.View style={{ opacity }}>
      <ListRow
        onPress={hasName ? onPress : undefined}
        picture={<Avatar border size={35} source={picture} />}
        style={styles.item}
        subtitle={<AddressText>{Truncate(token, 23)}</AddressText>}
        testID={`nft-${token}`}
        title={hasName ? name || `[${Localize.t('global.noNameFound')}]` : <Text style={styles.placeholder} />}
        titleStyle={!name && styles.nameless}
      />
    </Animated.View>
  );
}

// The list computes row positions from this number without measuring, so it must stay equal to the
// height of `styles.item`.
ListItem.Height = AppSizes.scale(55);
