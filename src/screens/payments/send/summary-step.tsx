/**
 * The payment as it will leave, for a last look. What is still open can be filled in: the fee, a memo, the tag.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppFonts, AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { Preferences } from '#/base/preferences';
import type { AmountValue } from '#/ledger/model/fields';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { NetworkService } from '#/ledger/network/network-service';
import { CurrencyItem } from '#/screens/components/currency-item/currency-item';
import { FeePicker } from '#/screens/components/fee-picker/fee-picker';
import { useCurrencyRate } from '#/screens/components/use-currency-rate';
import { enterTag } from '#/screens/payments/enter-destination-tag/enter-tag';
import { fittingSize } from '#/screens/payments/fitting-size';
import { worthOf } from '#/services/payments/worth';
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
import type { SendSession } from './send-session';
import { useSession } from './steps-context';
import { styles } from './styles';

export function SummaryStep() {
  const session = useSession();
  // The thumb moves sideways. A finger that strays must not scroll meanwhile.
  const [canScroll, setCanScroll] = useState(true);
  const { source, line, issuerFee, memo, amountValue } = session;
  return (
    <>
      <KeyboardAwareScrollView
        contentContainerStyle={styles.content}
        scrollEnabled={canScroll}
        style={AppStyles.stretchSelf}
        testID="send-summary"
      >
        <Parties session={session} />
        <FormField caption={Localize.t('global.asset')}>
          <Card>
            <CurrencyItem account={source} item={line ?? NetworkService.getNativeAsset()} />
          </Card>
        </FormField>
        <FormField caption={Localize.t('global.amount')}>
          <Card style={styles.amountBox}>
            <WholeAmount {...amountValue} />
            <Worth session={session} />
          </Card>
        </FormField>
        {issuerFee ? (
          <FormField caption={Localize.t('global.issuerFee')}>
            <Card>
              <Text style={styles.fee} testID="issuer-fee">{`${issuerFee} %`}</Text>
            </Card>
          </FormField>
        ) : null}
        <FormField caption={Localize.t('events.txServiceFees')}>
          <FeePicker onSelect={session.setFee} source={source} txJson={session.getPaymentJsonForFee()} />
        </FormField>
        <FormField caption={Localize.t('global.memo')}>
          <TextInput
            autoCapitalize="sentences"
            blurOnSubmit
            maxLength={300}
            multiline
            onBlur={() => warnOfMemo(memo)}
            onChangeText={session.setMemo}
            placeholder={Localize.t('send.enterPublicMemo')}
            returnKeyType="done"
            testID="memo-input"
            value={memo}
          />
        </FormField>
      </KeyboardAwareScrollView>
      <Footer safeArea>
        <SwipeButton
          accessibilityLabel={Localize.t('global.send')}
          color={CoreRepository.isDeveloperModeEnabled() ? NetworkService.getNetwork().color : undefined}
          isDisabled={!session.selectedFee}
          isLoading={session.isLoading}
          label={Localize.t('global.slideToSend')}
          onPanResponderGrant={() => setCanScroll(false)}
          onPanResponderRelease={() => setCanScroll(true)}
          onSwipeSuccess={() => void checkAndSend(session)}
          shouldResetAfterSuccess
          testID="slide-to-send"
        />
      </Footer>
    </>
  );
}

function WholeAmount({ value, currency }: AmountValue) {
  const shown = `${Localize.formatNumber(value, 0, false)} ${NormalizeCurrencyCode(currency)}`;
  const fontSize = fittingSize(shown, AppFonts.h2.size);
  return <AmountText currency={currency} immutable style={[styles.amount, { fontSize }]} value={value} />;
}

function Parties({ session }: { session: SendSession }) {
  const { source, destination } = session;
  if (!source || !destination) return null;
  const { name, address, tag } = destination;
  const edit = () => void changeTag(session);
  return (
    <Card style={styles.parties}>
      <Caption label={Localize.t('global.from')} />
      <Party address={source.address} name={source.label} />
      <HorizontalLine height={1} style={styles.rule} />
      <Caption label={Localize.t('global.to')} />
      <Party address={address} name={name || Localize.t('global.noNameFound')} testID="summary-destination" />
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
            <Button
              accessibilityLabel={Localize.t('global.edit')}
              icon="IconEdit"
              iconSize={16}
              light
              onPress={edit}
              roundedMini
              testID="edit-tag-button"
            />
          </>
        )}
      </View>
    </Card>
  );
}

function Party({ name, address, testID }: { name: string; address: string; testID?: string }) {
  return (
    <View testID={testID}>
      <Text numberOfLines={1} style={AppStyles.pbold}>
        {name}
      </Text>
      <AddressText>{address}</AddressText>
    </View>
  );
}

function Worth({ session: { token, amount } }: { session: SendSession }) {
  const rate = useCurrencyRate(!token);
  const worth = worthOf(amount, rate?.rate);
  if (!Number(worth)) return null;
  return <Text style={styles.worth}>{`~${rate?.code} ${Localize.formatNumber(worth)}`}</Text>;
}

async function changeTag(session: SendSession): Promise<void> {
  const { destination, isLoading } = session;
  if (destination && !isLoading) await session.setDestinationTag(await enterTag(session, destination, 'set'));
}

/** Until the user has had enough of it. */
async function warnOfMemo(memo: string): Promise<void> {
  const { DISPLAYED_MEMO_ALERT } = Preferences.keys;
  if (!memo || (await Preferences.get(DISPLAYED_MEMO_ALERT))) return;
  Prompt(Localize.t('global.pleaseNote'), Localize.t('send.memoPublicWarning'), [
    {
      text: Localize.t('global.doNotRemindMe'),
      style: 'destructive',
      onPress: () => void Preferences.set(DISPLAYED_MEMO_ALERT, 'YES'),
    },
    { text: Localize.t('global.dismiss') },
  ]);
}

/** A tag is compared once before money goes to it. */
async function checkAndSend(session: SendSession): Promise<void> {
  const { source, destination, destinationInfo, amountValue, confirmedDestinationTag } = session;
  const tag = destination?.tag;
  const refuse = (text: string) => Prompt(Localize.t('global.error'), text);
  if (Number(amountValue.value) === 0) return refuse(Localize.t('send.pleaseEnterAmount'));
  if (source?.balance === 0) return refuse(Localize.t('account.accountIsNotActivated'));
  if (destinationInfo?.requireDestinationTag && tag === undefined) {
    Prompt(Localize.t('global.warning'), Localize.t('send.destinationTagIsRequired'));
    return;
  }
  if (tag !== undefined && tag !== confirmedDestinationTag) {
    const isRight = await session.ask(
      AppScreens.Overlay.ConfirmDestinationTag,
      (answer: (isRight: boolean) => void) => ({
        destinationTag: String(tag),
        onConfirm: () => answer(true),
        onChange: () => answer(false),
      }),
    );
    if (!isRight) return changeTag(session);
    session.confirmDestinationTag();
    return checkAndSend(session);
  }
  const text = await session.send();
  if (text) Navigator.showAlertModal({ type: 'error', text, buttons: [{ text: Localize.t('global.ok') }] });
}
