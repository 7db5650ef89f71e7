/**
 * Shows the whole payment before people send it. They can still change the fee, the memo and the tag.
 */
import { useRef, useState } from 'react';
import { Text, View } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { AppFonts, AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { Preferences } from '#/base/preferences';
import type { AmountValue } from '#/ledger/model/fields';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { NetworkService } from '#/ledger/network/network-service';
import { CurrencyItem } from '#/screens/components/currency-item/currency-item';
import { EditButton } from '#/screens/components/edit-button';
import { FeePicker } from '#/screens/components/fee-picker/fee-picker';
import { StillForm } from '#/screens/components/standstill';
import { useCurrencyRate } from '#/screens/components/use-currency-rate';
import type { Recipient } from '#/screens/payments/destination/destination-search';
import { fittingSize } from '#/screens/payments/fitting-size';
import { RecipientName } from '#/screens/payments/recipient-name';
import { worthText } from '#/services/payments/worth';
import { CoreRepository } from '#/storage/repositories';
import {
  AddressText,
  AmountText,
  Button,
  Caption,
  Card,
  Footer,
  FormField,
  HorizontalLine,
  KeyboardAwareScrollView,
  SwipeButton,
  TextInput,
} from '#/ui/kit';
import { changeTag, checkAndSend } from './check-and-send';
import { useSession } from './send-context';
import type { SendSession } from './send-session';
import { styles } from './styles';

/**
 * Draws what the session holds. The inputs write to the session through `setFee`, `setMemo` and
 * `changeTag`, and the new values come back through `useSession`. The slide stays disabled until
 * there is a `selectedFee`. A completed slide starts `checkAndSend`, and the form and the button
 * both take their state from the same `standstill` meanwhile.
 */
export function SummaryStep() {
  const session = useSession();
  // `false` while people slide to pay, because the page must not scroll when the finger moves up or down.
  const [canScroll, setCanScroll] = useState(true);
  const { source, line, token, amount, issuerFee, memo, amountValue, standstill } = session;
  // React needs the same hooks on each draw, so this one also runs for a token. The argument then
  // says that no rate is wanted.
  const rate = useCurrencyRate(!token);
  const worth = worthText(amount, rate);
  const fees = useRef<FeePicker>(null);
  const slide = () => {
    // Handed over as a function, so the cost is renewed when `checkAndSend` calls it. If the
    // picker isn't mounted or brings no cost, `session.cost` is used. A cost of 0 would stay,
    // because `??` replaces only null and undefined.
    const renewCost = async () => (await fees.current?.renewCost()) ?? session.cost;
    void standstill.during(() => checkAndSend(session, { rate, renewCost }));
  };
  /**
   * The last memo that people were warned about. The field has the focus again after the warning, so people leave it a
   * second time.
   */
  const warnedOf = useRef('');
  // Warns once for each new text. Leaving the field with "Rent" warns, and leaving it again with
  // "Rent" doesn't, but "Rent May" warns again. An untouched empty field equals the initial `''`,
  // so it ends at the first line.
  const leaveMemo = () => {
    if (memo === warnedOf.current) return;
    // Noted before the answer comes, so that a second blur with the same text can't open a second
    // warning.
    warnedOf.current = memo;
    standstill.settle(warnOfMemo(memo));
  };
  return (
    <>
      <KeyboardAwareScrollView
        contentContainerStyle={styles.content}
        scrollEnabled={canScroll}
        style={AppStyles.stretchSelf}
        testID="send-summary"
      >
        <StillForm standstill={standstill}>
          <Parties session={session} />
          <FormField caption={Localize.t('global.asset')}>
            <Card>
              <CurrencyItem account={source} item={line ?? NetworkService.getNativeAsset()} />
            </Card>
          </FormField>
          <FormField caption={Localize.t('global.amount')}>
            <Card style={styles.amountBox}>
              <WholeAmount {...amountValue} />
              {worth ? (
                <Text style={styles.worth} testID="worth">
                  {worth}
                </Text>
              ) : null}
            </Card>
          </FormField>
          {issuerFee ? (
            <FormField caption={Localize.t('global.issuerFee')}>
              <Card>
                <Text style={styles.fee} testID="issuer-fee">{`${Localize.formatNumber(issuerFee)} %`}</Text>
              </Card>
            </FormField>
          ) : null}
          <FormField caption={Localize.t('events.txServiceFees')}>
            <FeePicker onSelect={session.setFee} ref={fees} source={source} txJson={session.getPaymentJsonForFee()} />
          </FormField>
          <InvoiceId id={session.destination?.invoiceid} />
          <FormField caption={Localize.t('global.memo')}>
            <TextInput
              autoCapitalize="sentences"
              blurOnSubmit
              maxLength={300}
              multiline
              onBlur={leaveMemo}
              onChangeText={session.setMemo}
              placeholder={Localize.t('send.enterPublicMemo')}
              returnKeyType="done"
              testID="memo-input"
              value={memo}
            />
          </FormField>
        </StillForm>
      </KeyboardAwareScrollView>
      <Footer safeArea>
        <SwipeButton
          accessibilityLabel={Localize.t('global.send')}
          color={CoreRepository.isDeveloperModeEnabled() ? NetworkService.getNetwork().color : undefined}
          isDisabled={!session.selectedFee}
          isLoading={standstill.isOn}
          label={Localize.t('global.slideToSend')}
          onPanResponderGrant={() => setCanScroll(false)}
          onPanResponderRelease={() => setCanScroll(true)}
          onSwipeSuccess={slide}
          shouldResetAfterSuccess
          testID="slide-to-send"
        />
      </Footer>
    </>
  );
}

function WholeAmount({ value, currency }: AmountValue) {
  // This text serves only to find the font size. `AmountText` below gets the value and the
  // currency themselves, so a change in how it writes them has to be repeated here, or the size no
  // longer fits.
  const shown = `${Localize.formatNumber(value, 0, false)} ${NormalizeCurrencyCode(currency)}`;
  const fontSize = fittingSize(shown, AppFonts.h2.size);
  return <AmountText currency={currency} immutable style={[styles.amount, { fontSize }]} value={value} />;
}

/**
 * Draws nothing until both the source and the destination are known.
 */
function Parties({ session }: { session: SendSession }) {
  const { source, destination } = session;
  if (!source || !destination) return null;
  // Only `undefined` means that there is no tag. A tag of 0 is a real one, so it is shown with the
  // edit button and not with the button that adds a tag.
  const { tag } = destination;
  const edit = () => void changeTag(session);
  return (
    <Card style={styles.parties}>
      <Caption label={Localize.t('global.from')} />
      <Party address={source.address} name={source.label} />
      <HorizontalLine height={1} style={styles.rule} />
      <Caption label={Localize.t('global.to')} />
      <Party {...destination} testID="summary-destination" />
      <View style={styles.tagRow}>
        {tag === undefined ? (
          <Button
            icon="IconEdit"
            label={Localize.t('send.addDestinationTag')}
            light
            onPress={edit}
            roundedSmall
            testID="add-tag-button"
          />
        ) : (
          <>
            <Text style={styles.tagLabel} testID="summary-tag">
              {`${Localize.t('global.destinationTag')}: `}
              <Text style={styles.tag}>{tag}</Text>
            </Text>
            <EditButton onPress={edit} subject={Localize.t('global.destinationTag')} testID="edit-tag-button" />
          </>
        )}
      </View>
    </Card>
  );
}

/**
 * Takes `testID` out for the outer view, so that `RecipientName` gets only the fields of the
 * recipient.
 */
function Party({ testID, ...party }: Recipient & { testID?: string }) {
  return (
    <View testID={testID}>
      <RecipientName {...party} />
      <AddressText>{party.address}</AddressText>
    </View>
  );
}

function InvoiceId({ id }: { id?: string }) {
  if (!id) return null;
  return (
    <FormField caption={Localize.t('global.invoiceID')}>
      <Card>
        <AddressText isWhole testID="invoice-id">
          {id}
        </AddressText>
      </Card>
    </FormField>
  );
}

/** Warns people that a memo is public, unless they have turned the warning off. Resolves when they have answered. */
async function warnOfMemo(memo: string): Promise<void> {
  const { DISPLAYED_MEMO_ALERT } = Preferences.keys;
  // An empty memo returns before the preference is read. Whatever non-empty text is stored there
  // turns the warning off, not just the 'YES' written below.
  if (!memo || (await Preferences.get(DISPLAYED_MEMO_ALERT))) return;
  // The promise settles only through the two buttons. That is why the dialog isn't cancelable: if
  // people could close it in another way, the caller would wait forever.
  const isEnough = await new Promise<boolean>((answer) =>
    Prompt(
      Localize.t('global.pleaseNote'),
      Localize.t('send.memoPublicWarning'),
      [
        { text: Localize.t('global.doNotRemindMe'), style: 'destructive', onPress: () => answer(true) },
        { text: Localize.t('global.dismiss'), onPress: () => answer(false) },
      ],
      { cancelable: false },
    ),
  );
  if (isEnough) await Preferences.set(DISPLAYED_MEMO_ALERT, 'YES');
}
