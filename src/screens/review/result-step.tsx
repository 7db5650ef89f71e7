/**
 * Shows the result of the request. Its only button ends the review.
 */
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { quote } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { ExplainerFactory } from '#/ledger/model/factory';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { Payment } from '#/ledger/model/transactions/payment';
import type { OutcomeDetailsProps } from '#/screens/components/outcome/outcome-details';
import { OutcomeView } from '#/screens/components/outcome/outcome-view';
import { troubleDetails } from '#/screens/components/outcome/outcome-words';
import { ApplicationIcon } from './app-info';
import { heldSignature } from './held-signature';
import { useReview } from './review-context';
import type { ReviewSession } from './review-session';

/**
 * Draws nothing until the session has an outcome, a transaction and a draft. useReview observes
 * the session, so the step appears once all three are there. With isPlain, it keeps the outcome,
 * its button and the transaction id, but leaves out the explainer, the icon and the application's
 * name, so none of these can stop it from being drawn.
 */
export function ResultStep() {
  const { session, onFinish, isPlain } = useReview();
  const { outcome, transaction, draft, payload } = session;
  if (!outcome || !transaction || !draft) return null;
  const isExplained = outcome.kind === 'succeeded' && !isPlain;
  return (
    <OutcomeView
      details={isPlain ? idOf(transaction) : detailsOf(session)}
      kind={outcome.kind}
      label={Localize.t(payload.getReturnURL() ? 'global.next' : 'global.close')}
      onPress={onFinish}
      subtitle={isExplained ? ExplainerFactory.fromInstance(transaction, draft.source).getEventsLabel() : undefined}
    >
      {outcome.kind === 'signed' && payload.isPseudoTransaction() && !isPlain ? (
        <View style={[AppStyles.centerAligned, AppStyles.gapSml]} testID="requester">
          <ApplicationIcon payload={payload} />
          <Text numberOfLines={1} style={[AppStyles.h5, AppStyles.textCenterAligned]}>
            {quote(payload.getApplicationName())}
          </Text>
        </View>
      ) : null}
    </OutcomeView>
  );
}

function detailsOf({ outcome, transaction, payload }: ReviewSession): OutcomeDetailsProps | undefined {
  switch (outcome?.kind) {
    case 'succeeded': {
      // For anything but a payment, both amounts are undefined, so the check below ends without
      // details. If a payment asks for 10 and 7 arrive, the values differ and the 7 is shown with
      // its currency.
      const { Amount, DeliveredAmount: arrived } = transaction instanceof Payment ? transaction : {};
      // A success needs no details, unless less has arrived than the request says.
      if (!Amount || !arrived || Amount.value === arrived.value) return undefined;
      const text = `${Localize.formatNumber(arrived.value, 0, false)} ${NormalizeCurrencyCode(arrived.currency)}`;
      return { facts: [{ caption: 'global.amount', text }] };
    }
    // A pseudo transaction gets no id, because ResultStep shows the application that asked for it
    // instead.
    case 'signed':
      return payload.isPseudoTransaction() ? undefined : idOf(transaction);
    case 'failed': {
      const { copy, facts } = troubleDetails(outcome, transaction);
      // This text is only looked up if there is a transaction, and it comes after the facts about
      // the failure.
      const held = transaction && heldSignature(payload, transaction);
      return { copy, facts: held ? [...facts, { caption: 'global.warning', text: held }] : facts };
    }
    case 'unconfirmed':
      return troubleDetails(outcome);
  }
}

/**
 * Without a hash, or with an empty one, there are no details. In plain mode this serves every kind
 * of outcome, even a failure.
 */
function idOf(transaction?: { hash?: string }): OutcomeDetailsProps | undefined {
  const hash = transaction?.hash;
  if (!hash) return undefined;
  return {
    copy: { text: hash, done: 'send.txIdCopiedToClipboard' },
    facts: [{ caption: 'send.transactionID', text: hash, isMono: true }],
  };
}
