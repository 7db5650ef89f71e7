/**
 * The amount in a row. Its colour shows whether it came in or left.
 */
import { Text } from 'react-native';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { type EventView, minusOf } from '#/screens/events/view-event';
import { AmountText, Icon } from '#/ui/kit';
import { styles } from './styles';

export function MonetaryBlock({ view }: { view: EventView }) {
  if (view.outcome === 'hook-rejected') return <Icon name="IconAlertTriangle" size={20} style={styles.rejectedIcon} />;
  // Takes the first amount of each list; an empty list gives `undefined`. What came in wins over
  // what left, and both win over what may still move: an exchange that sent 5 and received 3 shows
  // the 3, without a minus.
  const [[received], [sent], [possible]] = [view.received, view.sent, view.possible];
  const amount = received ?? sent ?? possible;
  if (!amount) return null;
  return (
    <>
      <AmountText
        currency={amount.currency}
        prefix={!received && sent ? minusOf(sent) : undefined}
        style={[styles.amount, colorOf(view)]}
        toggleDisabled
        truncateCurrency={amount.mpt_issuance_id === undefined}
        value={amount.value}
      />
      {amount === possible && possible.action === 'DEC' ? (
        <Text style={AppStyles.unseen}>{Localize.t('global.outcome')}</Text>
      ) : null}
    </>
  );
}

/**
 * Has to test the lists in the same order in which the amount is picked, or a received number
 * could get the colour of a sent one.
 */
function colorOf({ received, sent, possible }: EventView) {
  if (received.length > 0) return styles.received;
  if (sent.length > 0) return styles.sent;
  return possible[0]?.action === 'DEC' ? styles.mayLeave : styles.mayCome;
}
