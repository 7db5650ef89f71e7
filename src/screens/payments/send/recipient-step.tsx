/**
 * Asks who gets the payment.
 */

import { useObserved } from '#/screens/components/observed';
import { DestinationList } from '#/screens/payments/destination/destination-list';
import { ButtonPair, Footer } from '#/ui/kit';
import { useSession } from './send-context';

export function RecipientStep() {
  const session = useSession();
  // The list below gets the same search object. Observing it here lets the button follow what
  // people do in the list: it stays disabled without a destination, and shows when the search is
  // loading.
  const { destination, isLoading } = useObserved(session.search);
  return (
    <>
      <DestinationList payer={session.source?.address} scannerFallback search={session.search} />
      <Footer safeArea>
        <ButtonPair
          back={{ onPress: session.backToDetails, testID: 'back-button' }}
          next={{ isDisabled: !destination, isLoading, onPress: session.checkRecipient, testID: 'next-button' }}
        />
      </Footer>
    </>
  );
}
