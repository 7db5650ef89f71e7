/**
 * An account of the ledger: its picture, its address, and who stands behind it, which the card finds out by itself.
 */
import type { ReactNode } from 'react';
import { type StyleProp, Text, type TextStyle, View, type ViewStyle } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { useAccountName } from '#/screens/components/use-account-name';
import type { AccountName } from '#/services/resolver-service';
import { AddressText, Badge, HorizontalLine, Icon, ListRow, TouchableDebounce } from '#/ui/kit';
import { AccountAvatar } from './account-avatar';
import { LoadingName } from './loading-name';
import { styles } from './styles';

interface AccountElementProps {
  /** Tells the card from others. */
  id?: string;
  address: string;
  /** The destination tag. */
  tag?: number | string;
  /** The tag is a source tag. */
  isSender?: boolean;
  /** With it nobody is asked for the name. */
  info?: AccountName;
  /** Gets what was found out. */
  onInfoUpdate?: (info: AccountName) => void;
  onPress?: (account: Pick<AccountElementProps, 'id' | 'address' | 'tag'>) => void;
  /** What is drawn; what isn't named isn't. Without it: picture and tag. */
  visibleElements?: { avatar?: boolean; tag?: boolean; source?: boolean; menu?: boolean };
  /** Takes the place of name and picture when it is about this address. */
  tokenDetails?: { participant?: string; title?: string; icon?: ReactNode };
  /** Of name and address. */
  textStyle?: StyleProp<TextStyle>;
  containerStyle?: StyleProp<ViewStyle>;
}

const usuallyVisible: NonNullable<AccountElementProps['visibleElements']> = { avatar: true, tag: true };

export function AccountElement({ id, address, tag, visibleElements = usuallyVisible, ...props }: AccountElementProps) {
  const { onPress, tokenDetails, textStyle } = props;
  const hasTag = tag !== undefined && tag !== '';
  // Who sends with a tag isn't who is paid with it.
  const destinationTag = hasTag && !props.isSender ? Number(tag) : undefined;
  const info = useAccountName(address, destinationTag, props.info, props.onInfoUpdate);
  const token = tokenDetails?.participant === address ? tokenDetails : undefined;
  const name = token ? token.title : info && (info.name || Localize.t('global.noNameFound'));

  const picture = token?.icon ?? <AccountAvatar address={address} isApproved={info?.kycApproved} size={35} />;
  return (
    <ListRow
      onPress={onPress && (() => onPress({ id, address, tag }))}
      picture={visibleElements.avatar ? picture : undefined}
      style={[styles.card, props.containerStyle]}
      subtitle={
        <View style={AppStyles.flex1}>
          <AddressText style={textStyle}>{address}</AddressText>
          {hasTag && visibleElements.tag ? <Tag isSender={props.isSender} tag={tag} /> : null}
        </View>
      }
      testID={`recipient-${address}`}
      title={name ?? <LoadingName />}
      titleEnd={name && info?.source && visibleElements.source ? <Badge size="medium" type={info.source} /> : null}
      titleStyle={textStyle}
    >
      {visibleElements.menu ? <MenuButton address={address} tag={destinationTag} /> : null}
    </ListRow>
  );
}

function Tag({ tag, isSender }: { tag: number | string; isSender?: boolean }) {
  const name = isSender
    ? Localize.t('events.theASourceTagIs', { tag: '' })
    : `${Localize.t('global.destinationTag')}: `;
  return (
    <>
      <HorizontalLine height={1} style={styles.rule} />
      <Text style={styles.tag}>
        {name}
        <Text style={AppStyles.colorBlue}>{tag}</Text>
      </Text>
    </>
  );
}

function MenuButton({ address, tag }: Pick<AccountElementProps, 'address' | 'tag'>) {
  return (
    <TouchableDebounce
      accessibilityLabel={Localize.t('global.moreInfo')}
      hitSlop={{ top: 10, bottom: 10, left: 5, right: 5 }}
      onPress={() => Navigator.showOverlay(AppScreens.Overlay.ParticipantMenu, { address, tag })}
      style={styles.menu}
    >
      <Icon name="IconMoreVertical" size={30} style={AppStyles.imgColorGrey} />
    </TouchableDebounce>
  );
}
