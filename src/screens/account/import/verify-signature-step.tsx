/**
 * Asks the card to sign a proof that it has the account's key. The signed proof goes to the backend later, and never to
 * a ledger.
 */
import { useEffect, useState } from 'react';
import { Image, Text } from 'react-native';
import { Prompt } from '#/app/dialogs';
import { AppStyles, StyleService } from '#/app/theme';
import { type TangemCard, TangemSdk } from '#/base/card';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { AccountLib } from '#/ledger/account';
import { StepFrame } from '#/screens/account/steps/step-frame';
import { styles } from '#/screens/account/steps/styles';
import { ownershipRecord } from '#/services/admission';
import { openCardSession, settleFailure } from '#/services/cards/card-session';
import { TangemHelpers } from '#/services/cards/tangem-helpers';
import { useImport } from './use-import';

const logger = LoggerService.createLogger('VerifySignature');

/** Milliseconds for which the card reader stays on after this step, so that a card at the phone can finish. */
const lastCommand = 5000;

/** Throws when the signature doesn't belong to the account's key. */
async function signProof(card: TangemCard, address: string): Promise<string> {
  // `prepare` turns the ownership record and the card's public key into a hash, the card signs
  // that hash, and `complete` puts the signature into the prepared record and checks it.
  const { prepare, complete } = AccountLib.rawSigning;
  const prepared = prepare(await ownershipRecord(address), TangemHelpers.GetWalletDerivedPublicKey(card));
  const { signatures } = await TangemSdk.sign(TangemHelpers.GetSignOptions(card, prepared.hashToSign));
  // Works for a single signature as well as for a list, as `flat` makes one list of both. An empty
  // list gives an empty text.
  const [signature = ''] = [signatures].flat();
  const { signatureVerifies, signedTransaction } = complete(prepared, signature);
  // Checked before anything is returned, so that the wizard never stores a proof that failed.
  if (!signatureVerifies) throw new Error('The signature does not match the key of the card.');
  return signedTransaction;
}

export function VerifySignatureStep() {
  const { card, account, isShown, setTangemSignature, goNext } = useImport();
  const { address = '' } = account;
  const [isLoading, setIsLoading] = useState(false);

  // One card session lasts as long as the step is mounted, over several attempts to sign.
  useEffect(() => {
    const close = openCardSession();
    return () => close(lastCommand);
  }, []);

  // The proof is stored before `goNext`, so the next step already finds it. After a failure people
  // stay here and can try again.
  const verify = async () => {
    if (!card) return;
    setIsLoading(true);
    try {
      setTangemSignature(await signProof(card, address));
      goNext('ConfirmPublicKey');
    } catch (failure) {
      // People may have left while the card was working, so `isShown` is asked only now. Nothing
      // is shown then, nor when `settleFailure` has dealt with the failure.
      if (!isShown() || settleFailure(failure)) return;
      logger.warn('The card did not sign', failure);
      Prompt(Localize.t('global.error'), Localize.t('account.unableToVerifyTheSignature'));
    } finally {
      // Also runs after the `return` in `catch`, so the button never keeps loading.
      setIsLoading(false);
    }
  };
  return (
    <StepFrame
      name="verify-signature"
      next={{ icon: undefined, isLoading, label: Localize.t('global.verify'), onPress: verify }}
    >
      <Image resizeMode="contain" source={StyleService.getImage('ImageSecurityFirst')} style={styles.picture} />
      <Text accessibilityRole="header" style={[AppStyles.h5, styles.paragraph]}>
        {Localize.t('account.signatureVerification')}
      </Text>
      <Text style={[AppStyles.p, styles.paragraph]}>{Localize.t('account.signatureVerificationExplain')}</Text>
      <Text style={[AppStyles.pbold, styles.paragraph]}>
        {Localize.t('account.yourXRPLedgerAccountWillNotBeTouched')}
      </Text>
    </StepFrame>
  );
}
