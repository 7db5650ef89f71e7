/**
 * Shows an account of the ledger with its picture, address and name. The element looks up the name itself.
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
  /** `onPress` gets this id, so that the caller can tell several elements apart. */
  id?: string;
  address: string;
  /** The destination tag, or the source tag if `isSender` is `true`. */
  tag?: number | string;
  isSender?: boolean;
  /** The name, if it is known already. It isn't looked up then. */
  info?: AccountName;
  /** Called with the result of the look-up. */
  onInfoUpdate?: (info: AccountName) => void;
  onPress?: (account: Pick<AccountElementProps, 'id' | 'address' | 'tag'>) => void;
  /** Only the parts that are `true` here are drawn. The default is the picture and the tag. */
  visibleElements?: { avatar?: boolean; tag?: boolean; source?: boolean; menu?: boolean };
  /** Replaces the name and the picture if `participant` is this address. */
  tokenDetails?: { participant?: string; title?: string; icon?: ReactNode };
  /** The style of the name and the address. */
  textStyle?: StyleProp<TextStyle>;
  containerStyle?: StyleProp<ViewStyle>;
}

const usuallyVisible: NonNullable<AccountElementProps['visibleElements']> = { avatar: true, tag: true };

export function AccountElement({ id, address, tag, visibleElements = usuallyVisible, ...props }: AccountElementProps) {
  const { isSender, onPress, tokenDetails, textStyle } = props;
  const number = tag === undefined || tag === '' ? undefined : Number(tag);
  const info = useAccountName(address, number, props.info, props.onInfoUpdate, isSender);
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
          {number !== undefined && visibleElements.tag ? <Tag isSender={isSender} tag={number} /> : null}
        </View>
      }
      testID={`recipient-${address}`}
      title={name ?? <LoadingName />}
      titleEnd={name && info?.source && visibleElements.source ? <Badge size="medium" type={info.source} /> : null}
      titleStyle={textStyle}
    >
      {/* People can add the account to their contacts there. The sender may not get payments under his source tag. */}
      {visibleElements.menu ? <MenuButton {...{ address, isSender }} tag={isSender ? undefined : tag} /> : null}
    </ListRow>
  );
}

function Tag({ tag, isSender }: { tag: number; isSender?: boolean }) {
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

function MenuButton(party: Pick<AccountElementProps, 'address' | 'tag' | 'isSender'>) {
  return (
    <TouchableDebounce
      accessibilityLabel={Localize.t('global.moreInfo')}
      hitSlop={{ top: 10, bottom: 10, left: 5, right: 5 }}
      onPress={() => Navigator.showOverlay(AppScreens.Overlay.ParticipantMenu, party)}
      style={styles.menu}
    >
      <Icon name="IconMoreVertical" size={30} style={AppStyles.imgColorGrey} />
    </TouchableDebounce>
  );
}
