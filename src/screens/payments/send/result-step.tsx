/**
 * Shows the result of the payment.
 */
import { useEffect, useState } from 'react';
import { TouchableWithoutFeedback, View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { Payment } from '#/ledger/model/transactions/payment';
import { OutcomeView } from '#/screens/components/outcome/outcome-view';
import { troubleDetails } from '#/screens/components/outcome/outcome-words';
import type { Recipient } from '#/screens/payments/destination/destination-search';
import { RecipientName } from '#/screens/payments/recipient-name';
import { contactOf } from '#/services/contact-of';
import { AccountRepository } from '#/storage/repositories';
import { AddressText, AmountText, Button, Caption, HorizontalLine, Spacer } from '#/ui/kit';
import { useSession } from './send-context';
import type { SendSession } from './send-session';
import { styles } from './styles';

/**
 * Leaves the whole payment instead of going back one step, so people don't return to the form of a
 * payment that is over.
 */
const close = () => void Navigator.popToRoot();

/**
 * Picks the view by the kind of outcome. Success has its own component, so its timer starts when
 * the success appears and not earlier.
 */
export function ResultStep() {
  const session = useSession();
  const { outcome, payment } = session;
  // Draws nothing before there is an outcome, and nothing for a payment that was only signed.
  if (!outcome || outcome.kind === 'signed') return null;
  if (outcome.kind === 'succeeded') return <Success session={session} />;
  return (
    <OutcomeView
      details={troubleDetails(outcome, payment)}
      kind={outcome.kind}
      label={Localize.t('global.close')}
      onPress={close}
      title={outcome.kind === 'failed' ? Localize.t('send.sendingFailed') : undefined}
    />
  );
}

/** Milliseconds for which only the check mark is visible. */
const celebration = 4500;

/** Shows the amount and the recipient after a while. A touch shows them at once. */
function Success({ session }: { session: SendSession }) {
  // Becomes `true` through the timer or a touch, whichever is first, and never goes back.
  const [hasDetails, setHasDetails] = useState(false);
  const showDetails = () => setHasDetails(true);
  // Starts once, when the view appears. The cleanup stops the timer if people close the view
  // earlier. After a touch it still fires, but then it sets the same value again and changes
  // nothing.
  useEffect(() => {
    const timer = setTimeout(() => setHasDetails(true), celebration);
    return () => clearTimeout(timer);
  }, []);

  // The details need both a delivered amount and a destination. If one is missing, the view keeps
  // the check mark and its texts, even after the timer.
  const { payment, destination, network } = session;
  // What has arrived. The issuer of a token may have taken a fee.
  const arrived = payment instanceof Payment ? payment.DeliveredAmount?.value : undefined;
  // Reacts to touches only until the details are there. It isn't an accessible element itself,
  // because it would otherwise hide the buttons inside it from screen readers.
  return (
    <TouchableWithoutFeedback accessible={false} focusable={false} onPress={hasDetails ? undefined : showDetails}>
      <View style={styles.page}>
        <OutcomeView
          kind="succeeded"
          label={Localize.t('global.close')}
          onPress={close}
          subtitle={Localize.t('send.transferredSuccessfully', { network: network.name })}
          title={Localize.t('send.sendingDone')}
        >
          {hasDetails && arrived && destination ? (
            <View testID="sent-details">
              <Caption label={`${Localize.t('global.amount')}:`} />
              <AmountText currency={session.amountValue.currency} immutable style={styles.sentAmount} value={arrived} />
              <HorizontalLine height={1} style={styles.rule} />
              <Caption label={`${Localize.t('global.recipient')}:`} />
              <RecipientName {...destination} />
              <AddressText>{destination.address}</AddressText>
              <AddToContacts destination={destination} />
            </View>
          ) : null}
        </OutcomeView>
      </View>
    </TouchableWithoutFeedback>
  );
}

/**
 * Offers to save the recipient, unless he is a contact already or the address is one of the
 * accounts in the app. The contact is looked up with the tag, the account by its address alone.
 */
function AddToContacts({ destination: { name, address, tag } }: { destination: Recipient }) {
  if (contactOf(address, tag) || AccountRepository.findOne({ address })) return null;
  const add = async () => {
    // Has to finish before the push. The form for the contact then lies directly on the root, and
    // going back from it doesn't lead into the finished payment.
    await Navigator.popToRoot();
    // The form gets the tag as text. `??` keeps a tag of 0 as '0', and only a missing tag becomes
    // an empty text.
    void Navigator.push(AppScreens.Settings.AddressBook.Add, { address, tag: String(tag ?? ''), name });
  };
  return (
    <>
      <Spacer size={50} />
      <Button
        icon="IconPlus"
        label={Localize.t('send.addToContacts')}
        light
        onPress={add}
        testID="add-contact-button"
      />
    </>
  );
}
