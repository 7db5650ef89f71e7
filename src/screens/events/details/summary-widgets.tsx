/**
 * The type and the result of an event, and other facts about it.
 */
import { Text, View } from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';
import { Localize, type TranslationKey } from '#/base/localize';
import { longDate } from '#/base/localize/dates';
import { BaseLedgerObject } from '#/ledger/model/objects/ledger-object';
import { NFTokenOffer } from '#/ledger/model/objects/nftoken-offer';
import { BaseTransaction } from '#/ledger/model/transaction';
import { HooksExplainer } from '#/screens/components/hooks-explainer';
import type { EventOutcome } from '#/screens/events/view-event';
import { Badge, BadgeType, InfoMessage } from '#/ui/kit';
import { DetailsSection, IdentifierSection } from './details-section';
import { styles } from './styles';
import type { WidgetProps } from './widget-props';

/**
 * The record must cover every outcome, so a new one won't compile without a badge. "expired" is no
 * outcome: `LabelWidget` chooses it itself. Entries without a `type` are painted red there.
 */
const badges: Record<EventOutcome | 'expired', { type?: BadgeType; label?: TranslationKey }> = {
  success: { type: BadgeType.Success },
  planned: { type: BadgeType.Planned },
  open: { type: BadgeType.Open },
  expired: { type: BadgeType.Open, label: 'global.expired' },
  gone: { type: BadgeType.Open, label: 'global.unavailable' },
  failed: { label: 'global.failed' },
  'hook-rejected': { label: 'errors.tecHOOK_REJECTED_Short' },
};

export function LabelWidget({ item, view }: WidgetProps) {
  const object = item instanceof BaseLedgerObject ? item : undefined;
  const isGone = view.outcome === 'gone';
  // Being gone wins over being expired: an object that is no longer on the ledger is shown as
  // unavailable even if its expiry has passed.
  const isExpired = !isGone && object?.isExpired === true;
  const { type, label } = badges[isExpired ? 'expired' : view.outcome];
  // A gone object shows no date, an expired one its expiry, and everything else its own date. If
  // an open object's date is its expiry, a caption says so. For a transaction `object` is
  // undefined, so its date gets no caption.
  const usualDate = isGone ? undefined : item.Date;
  const date = isExpired ? object.Expiry : usualDate;
  // "Open" doesn't say what happens on that date.
  const caption = !isExpired && date === object?.Expiry ? `${Localize.t('global.expire')}: ` : '';
  return (
    <View style={styles.heading}>
      <Text style={styles.label}>{view.label}</Text>
      <Badge
        color={type ? undefined : StyleService.value('$red')}
        containerStyle={styles.badge}
        label={label && Localize.t(label)}
        size="medium"
        type={type}
      />
      {date ? <Text style={styles.date}>{`${caption}${longDate(date)}`}</Text> : null}
    </View>
  );
}

/**
 * Warns about an NFT offer reserved for somebody else. The owner doesn't see this, nor does the
 * named recipient, and an offer without a `Destination` is open to anybody.
 */
export function WarningsWidget({ item, address, view }: WidgetProps) {
  if (!(item instanceof NFTokenOffer) || view.outcome === 'gone') return null;
  const { Owner, Destination } = item;
  if (Owner === address || !Destination || Destination === address) return null;
  return <InfoMessage label={Localize.t('events.thisOfferCanOnlyBeAcceptedByThirdParty')} type="error" />;
}

/**
 * Transactions are identified by their hash, ledger objects by their index. Without an identifier
 * there is no section.
 */
export function IdentifierWidget({ item }: WidgetProps) {
  const [label, id] =
    item instanceof BaseTransaction
      ? [Localize.t('events.transactionId'), item.hash]
      : [Localize.t('events.ledgerIndex'), item.Index];
  return id ? <IdentifierSection label={label}>{id}</IdentifierSection> : null;
}

export function ExplainWidget({ view }: WidgetProps) {
  return view.description ? (
    <DetailsSection label={Localize.t('global.description')}>{view.description}</DetailsSection>
  ) : null;
}

export function FlagsWidget({ item }: WidgetProps) {
  // Keeps the names of the flags that are set, one per line: `{ a: true, b: false }` gives just
  // "a". Missing flags count as none.
  const names = Object.entries(item.Flags ?? {}).flatMap(([name, isSet]) => (isSet ? [name] : []));
  return names.length > 0 ? (
    <DetailsSection label={Localize.t('global.flags')}>{names.join('\n')}</DetailsSection>
  ) : null;
}

export function InvoiceIdWidget({ item }: WidgetProps) {
  // Only some events have this field. The wider type allows reading it from any of them, and the
  // others give undefined and draw nothing.
  const { InvoiceID }: WidgetProps['item'] & { InvoiceID?: string } = item;
  return InvoiceID ? <IdentifierSection label={Localize.t('global.invoiceID')}>{InvoiceID}</IdentifierSection> : null;
}

export function HookDetailsWidget({ item, account }: WidgetProps) {
  if (!(item instanceof BaseTransaction) || !account) return null;
  const { HookExecutions, HookEmissions } = item.MetaData;
  // Hooks matter if the transaction installs them, was itself emitted by one, or has executions or
  // emissions in its metadata. One of these is enough.
  const hasHooks = item.Type === 'SetHook' || item.EmitDetails || HookExecutions || HookEmissions;
  return hasHooks ? <HooksExplainer account={account} origin="TransactionDetails" transaction={item} /> : null;
}

/**
 * Ledger objects have no fee of their own, so only transactions get this section.
 */
export function FeeWidget({ item }: WidgetProps) {
  if (!(item instanceof BaseTransaction) || !item.Fee) return null;
  const { value: fee, currency: nativeAsset } = item.Fee;
  return (
    <DetailsSection label={Localize.t('events.transactionCost')}>
      {Localize.t('events.sendingThisTransactionConsumed', { fee: Localize.formatNumber(fee), nativeAsset })}
    </DetailsSection>
  );
}

export function ValidatedLedgerWidget({ item }: WidgetProps) {
  if (!(item instanceof BaseTransaction)) return null;
  const { TransactionResult, LedgerIndex, Date: date } = item;
  // A failed transaction shows only its result code and returns here, so the ledger number and the
  // date below belong to successful ones.
  if (!TransactionResult.success) {
    return (
      <DetailsSection label={Localize.t('global.status')}>
        {Localize.t('events.transactionFailedWithCode', { txCode: TransactionResult.code })}
      </DetailsSection>
    );
  }
  // The sentence grows with what is known: first the success, then the ledger, then the date.
  // Since its parts differ in style, the child is an element and not a string, and it has to make
  // itself selectable instead of relying on `DetailsSection`.
  return (
    <DetailsSection label={Localize.t('global.status')}>
      <Text selectable style={AppStyles.subtext}>
        {Localize.t('events.thisTransactionWasSuccessful')}
        {LedgerIndex === undefined ? null : (
          <>
            {` ${Localize.t('events.andValidatedInLedger')} `}
            <Text style={AppStyles.monoBold}>{LedgerIndex}</Text>
          </>
        )}
        {date ? (
          <>
            {` ${Localize.t('events.onDate')} `}
            <Text style={AppStyles.bold}>{longDate(date)}</Text>
          </>
        ) : null}
      </Text>
    </DetailsSection>
  );
}
