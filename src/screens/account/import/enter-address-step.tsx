/**
 * Asks for the address of a read-only account.
 */
import { useRef, useState } from 'react';
import { Prompt } from '#/app/dialogs';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { recordOf } from '#/base/unknown';
import { AccountLib } from '#/ledger/account';
import { ifReachable } from '#/ledger/network/if-reachable';
import { LedgerService } from '#/ledger/network/ledger-service';
import { StepFrame } from '#/screens/account/steps/step-frame';
import { confirmInAlert } from '#/screens/overlays/alert/confirm-in-alert';
import { AdvisoryChecks } from '#/services/advisory-checks';
import type { Destination } from '#/services/links/destination';
import { StringType } from '#/services/links/string-type';
import { InfoMessage, TextInput } from '#/ui/kit';
import { styles } from './styles';
import { useImport } from './use-import';

const logger = LoggerService.createLogger('EnterAddress');

/**
 * Returns `true` when the address seems to belong to an exchange. If the look-up fails, the address may well be the
 * user's own, and the answer is `false`.
 */
async function isExchange(address: string): Promise<boolean> {
  try {
    const { account_data } = await ifReachable(() => LedgerService.getAccountInfo(address));
    return AdvisoryChecks.checkPossibleExchange(recordOf(account_data));
  } catch (failure) {
    logger.warn('There is no advice on the address', failure);
    return false;
  }
}

export function EnterAddressStep() {
  const { isShown, setImportedAccount, goNext } = useImport();
  const [address, setAddress] = useState('');
  const [isLoading, setIsLoading] = useState(false);
  const lookUp = useRef(new AbortController());
  const take = (text: string) => setAddress(text.replace(/[^a-z0-9]/gi, ''));
  /** Cancels the look-up when the scanner opens, because the user wants another address. */
  const giveUp = () => {
    lookUp.current.abort();
    setIsLoading(false);
  };
  const refuse = () => Prompt(Localize.t('global.error'), Localize.t('global.invalidAddress'));
  /**
   * Refuses a payment pointer. A server decides which address it stands for, so it doesn't tell which account is the
   * user's own.
   */
  const takeScanned = (scanned: Destination | { payId: string }) =>
    'payId' in scanned ? refuse() : take(scanned.xAddress ?? scanned.to);

  const next = async () => {
    if (!AccountLib.utils.isValidAddress(address)) return refuse();
    lookUp.current = new AbortController();
    const { signal } = lookUp.current;
    setIsLoading(true);
    const isRisky = await isExchange(address);
    if (signal.aborted || !isShown()) return;
    setIsLoading(false);
    const text = Localize.t('account.thisAddressAppearsToBeExchangeAddress');
    if (isRisky && !(await confirmInAlert({ type: 'warning', text, back: Localize.t('global.back') }))) return;
    setImportedAccount(new AccountLib.XRPL_Account({ address }));
    goNext('LabelStep');
  };
  return (
    <StepFrame
      name="enter-address"
      next={{ isDisabled: !address, isLoading, onPress: next }}
      question={Localize.t('account.pleaseProvideAccountAddress')}
    >
      <TextInput
        editable={!isLoading}
        inputStyle={address ? styles.address : undefined}
        keyboardType="visible-password"
        onChangeText={take}
        onScannerOpen={giveUp}
        onScannerRead={takeScanned}
        placeholder={Localize.t('account.pleaseEnterYourAddress')}
        scannerType={StringType.XrplDestination}
        showScanner
        testID="address-input"
        value={address}
      />
      <InfoMessage
        containerStyle={styles.hint}
        label={Localize.t('account.importExchangeAddressReadonlyWarning')}
        type="info"
      />
    </StepFrame>
  );
}
