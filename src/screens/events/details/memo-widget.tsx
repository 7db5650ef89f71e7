/**
 * The message of the sender. If the sender is suspicious, people only see it after a tap.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { readableText } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { BaseTransaction } from '#/ledger/model/transaction';
import { openKiplet } from '#/services/kiplets/open-kiplet';
import { KipletOrigin } from '#/services/payload/origins';
import { Button, Icon, ReadMore, TouchableDebounce } from '#/ui/kit';
import { styles } from './styles';
import { isDanger, type WidgetProps } from './widget-props';

/**
 * A memo that names a kiplet becomes a button that opens it, and its text isn't shown. Any other
 * memo is shown as text. Ledger objects draw nothing.
 */
export function MemoWidget({ item, view, advisory, isModal }: WidgetProps) {
  // This lasts only while the widget stays mounted. The list around it is keyed by `timestamp`, so
  // a new timestamp hides a suspicious memo again.
  const [isWanted, setIsWanted] = useState(false);
  if (!(item instanceof BaseTransaction) || !view.hasMemos) return null;
  const isSuspicious = isDanger(advisory);
  const { kiplet: identifier } = view;
  if (identifier) {
    // Unlike a text memo, a kiplet from a suspicious sender can't be revealed by a tap: there is
    // no button at all. A modal doesn't offer it either.
    if (isSuspicious || isModal) return null;
    const origin = { origin: KipletOrigin.TRANSACTION_MEMO, originData: { txid: item.hash } };
    return (
      <Button
        label={Localize.t('global.openKiplet')}
        onPress={() => openKiplet({ identifier, ...origin })}
        rounded
        secondary
      />
    );
  }
  return (
    <View style={styles.centered}>
      <View style={styles.sign}>
        <Icon name="IconFileText" size={18} style={styles.icon} />
        <Text style={[AppStyles.subtext, AppStyles.bold]}>{Localize.t('global.memo')}</Text>
      </View>
      {isSuspicious && !isWanted ? (
        <TouchableDebounce onPress={() => setIsWanted(true)}>
          <Text style={[AppStyles.subtext, AppStyles.colorRed]}>{Localize.t('events.showMemo')}</Text>
        </TouchableDebounce>
      ) : (
        <ReadMore numberOfLines={2} textStyle={[styles.memo, isSuspicious && AppStyles.colorRed]}>
          {textOf(item)}
        </ReadMore>
      )}
    </View>
  );
}

/**
 * Joins all memos without a separator and cleans the result as a whole. A type other than
 * "text/plain" is put in front of its data: type "note" with data "abc" gives "note: abc".
 */
const textOf = ({ Memos = [] }: BaseTransaction): string =>
  readableText(
    Memos.map(({ MemoType, MemoData = '' }) =>
      MemoType && MemoType !== 'text/plain' ? `${MemoType}: ${MemoData}` : MemoData,
    ).join(''),
  );
