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
import { type Fact, OutcomeDetails } from '#/screens/components/outcome/outcome-details';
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
  const facts = isPlain ? [] : factsOf(session);
  return (
    <OutcomeView
      kind={outcome.kind}
      label={Localize.t(payload.getReturnURL() ? 'global.next' : 'global.close')}
      news={facts.flatMap(({ caption, text, isMono }) => (isMono ? [] : `${Localize.t(caption)}: ${text}`)).join(' ')}
      onPress={onFinish}
      subtitle={isExplained ? ExplainerFactory.fromInstance(transaction, draft.source).getEventsLabel() : undefined}
    >
      {isPlain ? <TransactionId hash={transaction.hash} /> : detailsOf(session, facts)}
    </OutcomeView>
  );
}

function factsOf({ outcome, transaction, payload }: ReviewSession): Fact[] {
  switch (outcome?.kind) {
    case 'succeeded': {
      const { Amount, DeliveredAmount: arrived } = transaction instanceof Payment ? transaction : {};
      // A success needs none, unless less has arrived than was agreed.
      if (!Amount || !arrived || Amount.value === arrived.value) return [];
      const text = `${Localize.formatNumber(arrived.value, 0, false)} ${NormalizeCurrencyCode(arrived.currency)}`;
      return [{ caption: 'global.amount', text }];
    }
    case 'failed': {
      const held = transaction && heldSignature(payload, transaction);
      return [
        { caption: 'global.code', text: outcome.code, isMono: true },
        { caption: 'global.description', text: explainOutcome(outcome, transaction) },
        ...(held ? [{ caption: 'global.warning' as const, text: held }] : []),
      ];
    }
    case 'unconfirmed':
      return [{ caption: 'global.description', text: Localize.t('send.verificationFailedDescription') }];
    default:
      return [];
  }
}

function detailsOf({ outcome, transaction, payload }: ReviewSession, facts: Fact[]): ReactNode {
  if (outcome?.kind === 'signed') {
    if (!payload.isPseudoTransaction()) return <TransactionId hash={transaction?.hash} />;
    return (
      <View style={[AppStyles.centerAligned, AppStyles.gapSml]} testID="requester">
        <ApplicationIcon payload={payload} />
        <Text numberOfLines={1} style={[AppStyles.h5, AppStyles.textCenterAligned]}>
          {quote(payload.getApplicationName())}
        </Text>
      </View>
    );
  }
  if (facts.length === 0) return null;
  const copy =
    outcome?.kind === 'failed'
      ? { text: outcome.message || outcome.code, done: 'send.resultCopiedToClipboard' as const }
      : undefined;
  return <OutcomeDetails copy={copy} facts={facts} />;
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
