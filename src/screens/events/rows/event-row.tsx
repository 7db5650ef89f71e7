/**
 * The row of a transaction or an open object: the other party, the type, and the amount.
 */
import { Image, Text, View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles, Images } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { Truncate } from '#/base/strings';
import { NFTokenOffer } from '#/ledger/model/objects/nftoken-offer';
import { NetworkService } from '#/ledger/network/network-service';
import { useAccountName } from '#/screens/components/use-account-name';
import { tokensOf } from '#/screens/events/event-tokens';
import { reserveFor } from '#/screens/events/reserve';
import { TokensAvatar } from '#/screens/events/tokens-avatar';
import { type EventView, isOwnObject, isServiceFee, type LedgerEvent, viewEvent } from '#/screens/events/view-event';
import type { AccountName } from '#/services/resolver-service';
import type { Account } from '#/storage/models/account';
import { Badge, BadgeType, Icon, ListRow, TextPlaceholder } from '#/ui/kit';
import { memoThemed } from '#/ui/kit/memo-themed';
import { AvatarBlock } from './avatar-block';
import { MonetaryBlock } from './monetary-block';
import { styles } from './styles';

interface EventRowProps {
  item: LedgerEvent;
  account: Account;
  /** The names that were looked up for all rows of the list. */
  names: Map<string, AccountName>;
}

export const EventRow = memoThemed(({ item, account, names }: EventRowProps) => {
  const view = viewEvent(item, account.address);
  const { address, tag } = view.counterpart;
  const isSender = address === view.parties.start?.address;
  const key = `${address} ${tag} ${isSender}`;
  const name = useAccountName(address, tag, names.get(key), (found) => names.set(key, found), isSender);
  const open = () => Navigator.push(AppScreens.Transaction.Details, { item, account });

  if (isServiceFee(item, account.address)) return <ServiceFeeRow onPress={open} view={view} />;
  const tokens = tokensOf(item);
  // Objects that people have opened themselves are never spam, even if their recipient is blocked.
  const isFlagged = name?.blocked === true && !isOwnObject(item, account.address);
  const nameText = name?.name || Truncate(address, 16);
  const indicators = isFlagged ? '' : describeIndicators(view);
  return (
    <ListRow
      onPress={open}
      picture={
        tokens ? (
          <TokensAvatar size={40} tokens={tokens} />
        ) : (
          <AvatarBlock address={address} isApproved={name?.kycApproved} item={item} />
        )
      }
      style={[styles.row, isFlagged && styles.flagged]}
      subtitle={isFlagged ? Localize.t('global.unusualTransaction') : actionOf(view)}
      subtitleEnd={isFlagged ? null : <IndicatorIconBlock view={view} />}
      subtitleStyle={[!isFlagged && styles.action, view.outcome === 'hook-rejected' && styles.rejected]}
      testID={`event-${'hash' in item ? item.hash : item.Index}`}
      title={
        item instanceof NFTokenOffer ? (
          // Screen readers say the name instead of the 64 digits.
          <Text
            accessibilityLabel={nameText}
            numberOfLines={1}
            role="img"
            style={[AppStyles.subtext, AppStyles.bold, styles.identifier]}
          >
            {view.title}
          </Text>
        ) : (
          (tokens?.title ?? view.title ?? (name ? nameText : <TextPlaceholder isLoading length={14} />))
        )
      }
      titleEnd={tokens?.isPool ? <Badge label="LP" type={BadgeType.Planned} /> : null}
    >
      <MonetaryBlock view={view} />
      {indicators ? <Text style={AppStyles.unseen}>{indicators}</Text> : null}
    </ListRow>
  );
});

const actionOf = ({ outcome, label }: EventView) =>
  outcome === 'hook-rejected' ? Localize.t('errors.tecHOOK_REJECTED_Short') : label;

/** Icons for a transaction from a Kiplet, for a memo, and for a change of the reserve. */
function IndicatorIconBlock({ view: { kiplet, hasMemos, reserve } }: { view: EventView }) {
  if (kiplet) return <Image resizeMode="contain" source={Images.IconKiplet} style={styles.kiplet} />;
  return (
    <>
      {hasMemos ? <Icon name="IconFileText" size={12} style={styles.icon} /> : null}
      {reserve ? (
        <Icon name={reserve.action === 'INC' ? 'IconLock' : 'IconUnlock'} size={12} style={styles.icon} />
      ) : null}
    </>
  );
}

/**
 * Describes the icons to screen readers. They must come after the amount, because before it, they would seem to belong
 * to it.
 */
function describeIndicators({ kiplet, hasMemos, reserve }: EventView): string {
  if (kiplet) return Localize.t('global.kiplet');
  const change =
    reserve &&
    `${Localize.t('global.reserve')} ${reserve.action === 'INC' ? '+' : '-'}${reserveFor(reserve.count)} ${NetworkService.getNativeAsset()}`;
  return [hasMemos && Localize.t('global.memo'), change].filter(Boolean).join(', ');
}

/** This row is smaller, because the fee belongs to another transaction. */
function ServiceFeeRow({ view, onPress }: { view: EventView; onPress: () => void }) {
  const amount = view.sent[0] ?? view.possible[0];
  return (
    <ListRow
      onPress={onPress}
      picture={
        <View>
          <Text style={styles.heart}>💝</Text>
        </View>
      }
      style={styles.serviceFee}
      title={Localize.t('events.serviceFee')}
      titleStyle={styles.feeLabel}
    >
      <Text style={styles.feeAmount}>{`${Localize.formatNumber(amount?.value, 6)} ${amount?.currency ?? ''}`}</Text>
    </ListRow>
  );
}
