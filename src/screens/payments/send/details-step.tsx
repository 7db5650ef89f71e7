/**
 * Asks who pays, in which asset, and how much.
 */
import { useState } from 'react';
import { Prompt } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';
import { AccountPicker } from '#/screens/components/account-picker/account-picker';
import { CurrencyPicker } from '#/screens/components/currency-picker/currency-picker';
import { useAnnounce } from '#/screens/components/use-announcement';
import { AmountField } from '#/screens/payments/amount-field';
import { getAvailableAmount, LEAST_AMOUNT } from '#/services/payments/available-amount';
import type { Account } from '#/storage/models/account';
import { type TrustLine, tokenOfLine } from '#/storage/models/trust-line';
import { AmountValueType, Button, ButtonPair, Footer, FormField, KeyboardAwareScrollView } from '#/ui/kit';
import { useSession } from './send-context';
import { styles } from './styles';

/** Returns the tokens that the account can send. */
const sendableLines = ({ lines }: Account): TrustLine[] =>
  [...(lines?.sorted('order') ?? [])].filter(({ balance, obligation }) => Number(balance) > 0 || obligation);

/**
 * Keeps only the running request in its own state. The payment itself is in the session, so it is
 * still there when people come back from the recipient step.
 */
export function DetailsStep() {
  const session = useSession();
  const { accounts, source, token, line, amount } = session;
  // The button that waits for the available amount. It decides which of the two shows that it is
  // loading, while `ask` refuses a second request from either.
  const [work, setWork] = useState<'all' | 'next'>();
  const announce = useAnnounce();

  /**
   * Finds out how much people can send. Returns `undefined` when they have changed the payment or left the step
   * meanwhile.
   */
  const ask = async (by: 'all' | 'next') => {
    // Callers treat `undefined` as "do nothing", so a press during a running request has no
    // effect.
    if (!source || work) return undefined;
    // Remembers the amount as it is at the start, to compare it after the wait.
    const { amount } = session;
    setWork(by);
    const available = await getAvailableAmount(source, token);
    // Comes before the comparison, so that the button stops loading even if the answer is out of
    // date.
    setWork(undefined);
    // The session is read again here, while `source` and `token` are still those of the request.
    // If people type 7 over a 5 while "all" is loading, 7 differs from 5, the answer is dropped
    // and their 7 stays.
    const isCurrent =
      session.currentStep === 'Details' &&
      session.source === source &&
      session.token === token &&
      session.amount === amount;
    return isCurrent ? available : undefined;
  };
  // Puts the whole available amount into the field.
  const takeAll = async () => {
    const available = await ask('all');
    // Leaves the field as it is if the answer is out of date, or if there is too little to send.
    if (!available || Number(available) < LEAST_AMOUNT) return;
    session.setAmount(available);
    // The field changes without typing, so the new amount is also announced.
    announce(`${Localize.t('global.amount')} ${Localize.formatNumber(available)}`);
  };
  // Goes on to the recipient only if the account can pay the amount. The checks that need no
  // request come first.
  const goNext = async () => {
    if (source?.balance === 0) {
      Prompt(Localize.t('global.error'), Localize.t('account.accountIsNotActivated'));
      return;
    }
    // Issuers can send any amount of their own token.
    if (line?.obligation) return session.chooseRecipient();
    // A result of '0' isn't `undefined`, so it goes on to the comparison and leads to an offer of
    // '0'. `takeAll` stops at such a result instead.
    const available = await ask('next');
    if (available === undefined) return;
    // Compares numbers, because as texts "9" would be greater than "10". Exactly the available
    // amount is allowed: with 10 available, 10 goes on to the recipient, and 10.5 leads to the
    // offer of 10.
    if (new BigNumber(session.amountValue.value).isGreaterThan(available)) await session.offerMaximum(available);
    else session.chooseRecipient();
  };

  // Stands for the native asset in the picker, where it is a plain string among trust lines. That
  // is how `onSelect` knows that it has to clear the token.
  const nativeAsset = NetworkService.getNativeAsset();
  return (
    <>
      <KeyboardAwareScrollView
        // Keeps the worth, which stands below the amount, visible above the keyboard.
        calculateExtraOffset={(_field, height) => (token ? 0 : height)}
        contentContainerStyle={styles.content}
        style={AppStyles.stretchSelf}
      >
        <FormField caption={Localize.t('global.from')}>
          <AccountPicker accounts={accounts} onSelect={session.setSource} selectedItem={source} />
        </FormField>
        <FormField caption={Localize.t('global.asset')}>
          <CurrencyPicker
            account={source}
            currencies={source && [nativeAsset, ...sendableLines(source)]}
            onSelect={(item) => session.setToken(typeof item === 'string' ? undefined : tokenOfLine(item))}
            selectedItem={token ? line : nativeAsset}
          />
        </FormField>
        <FormField
          action={
            <Button
              icon="IconArrowDown"
              iconSize={15}
              isLoading={work === 'all'}
              label={Localize.t('global.all')}
              light
              onPress={takeAll}
              roundedMini
              style={styles.all}
              testID="all-button"
            />
          }
          caption={Localize.t('global.amount')}
        >
          <AmountField
            hasWorth={!token}
            // What people have typed for one asset isn't meant for the next.
            key={token ? `${token.issuer}.${token.currency}` : nativeAsset}
            onChange={session.setAmount}
            value={amount}
            valueType={token ? AmountValueType.IOU : AmountValueType.Native}
          />
        </FormField>
      </KeyboardAwareScrollView>
      <Footer safeArea>
        <ButtonPair
          back={{ onPress: () => Navigator.pop() }}
          next={{
            isDisabled: !source || Number(session.amountValue.value) === 0,
            isLoading: work === 'next',
            onPress: goNext,
            testID: 'next-button',
          }}
        />
      </Footer>
    </>
  );
}
