/**
 * What became of the request. Its one button ends the review.
 */
import type { ReactNode } from 'react';
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { quote } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { ExplainerFactory } from '#/ledger/model/factory';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { Payment } from '#/ledger/model/transactions/payment';
import { OutcomeDetails } from '#/screens/components/outcome/outcome-details';
import { OutcomeView } from '#/screens/components/outcome/outcome-view';
import { explainOutcome } from '#/screens/components/outcome/outcome-words';
import { ApplicationIcon } from './app-info';
import { heldSignature } from './held-signature';
import { useReview } from './review-context';
import type { ReviewSession } from './review-session';

export function ResultStep() {
  const { session, onFinish, isPlain } = useReview();
  const { outcome, transaction, draft, payload } = session;
  if (!outcome || !transaction || !draft) return null;
  const isExplained = outcome.kind === 'succeeded' && !isPlain;
  return (
    <OutcomeView
      kind={outcome.kind}
      label={Localize.t(payload.getReturnURL() ? 'global.next' : 'global.close')}
      onPress={onFinish}
      subtitle={isExplained ? ExplainerFactory.fromInstance(transaction, draft.source).getEventsLabel() : undefined}
    >
      {isPlain ? <TransactionId hash={transaction.hash} /> : detailsOf(session)}
    </OutcomeView>
  );
}

/** A success needs none, unless less has arrived than was agreed. */
function detailsOf({ outcome, transaction, payload }: ReviewSession): ReactNode {
  switch (outcome?.kind) {
    case 'succeeded': {
      const { Amount, DeliveredAmount: arrived } = transaction instanceof Payment ? transaction : {};
      if (!Amount || !arrived || Amount.value === arrived.value) return null;
      const text = `${Localize.formatNumber(arrived.value, 0, false)} ${NormalizeCurrencyCode(arrived.currency)}`;
      return <OutcomeDetails facts={[{ caption: 'global.amount', text }]} />;
    }
    case 'signed':
      if (payload.isPseudoTransaction()) {
        return (
          <View style={[AppStyles.centerAligned, AppStyles.gapSml]} testID="requester">
            <ApplicationIcon payload={payload} />
            <Text numberOfLines={1} style={[AppStyles.h5, AppStyles.textCenterAligned]}>
              {quote(payload.getApplicationName())}
            </Text>
          </View>
        );
      }
      return <TransactionId hash={transaction?.hash} />;
    case 'failed': {
      const { code, message } = outcome;
      const held = transaction && heldSignature(payload, transaction);
      return (
        <OutcomeDetails
          copy={{ text: message || code, done: 'send.resultCopiedToClipboard' }}
          facts={[
            { caption: 'global.code', text: code, isMono: true },
            { caption: 'global.description', text: explainOutcome(outcome, transaction) },
            ...(held ? [{ caption: 'global.warning' as const, text: held }] : []),
          ]}
        />
      );
    }
    case 'unconfirmed':
      return (
        <OutcomeDetails
          facts={[{ caption: 'global.description', text: Localize.t('send.verificationFailedDescription') }]}
        />
      );
  }
}

function TransactionId({ hash }: { hash?: string }) {
  if (!hash) return null;
  return (
    <OutcomeDetails
      copy={{ text: hash, done: 'send.txIdCopiedToClipboard' }}
      facts={[{ caption: 'send.transactionID', text: hash, isMono: true }]}
    />
  );
}
