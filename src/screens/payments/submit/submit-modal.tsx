/**
 * Sends a transaction that was signed elsewhere to the ledger, and shows its result.
 */
import { Navigator } from '#/app/navigation/navigator';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { computeBinaryTransactionHash } from '#/ledger/account/combine';
import { resultIn } from '#/ledger/network/ledger-result';
import { LedgerService } from '#/ledger/network/ledger-service';
import { onBackKey } from '#/platform/back-key';
import { afterInteractions } from '#/platform/interactions';
import { Navigation } from '#/platform/navigation';
import { type OutcomeKind, OutcomeView } from '#/screens/components/outcome/outcome-view';
import { explainOutcome } from '#/screens/components/outcome/outcome-words';
import { SubmittingView } from '#/screens/components/outcome/submitting-view';
import { Interruptions } from '#/services/interruptions';
import { Closable } from '#/ui/kit/closable';

interface SubmitModalProps {
  /** The signed transaction in hexadecimal. */
  txblob: string;
}

/**
 * What `render` shows in the end. While there is no result, the screen shows its progress and has
 * no close button.
 */
interface Result {
  kind: OutcomeKind;
  code: string;
  message: string;
  /** `undefined` when the transaction can't be on the ledger. */
  hash?: string;
}

interface State {
  isVerifying: boolean;
  result?: Result;
}

/**
 * Submits the blob once after mounting, then looks the transaction up in the ledger. A refusal
 * ends the work at once. Otherwise each verification replaces the result on the screen, so an
 * unconfirmed one can still turn into a final one.
 */
export class SubmitModal extends Closable<SubmitModalProps, State> {
  static screenName = AppScreens.Modal.Submit;

  override state: State = { isVerifying: false };

  override componentDidMount(): void {
    this.untilClosed(
      onBackKey(SubmitModal.screenName, () => true),
      afterInteractions(() => void this.submit()),
    );
  }

  private async submit(): Promise<void> {
    // The hold covers the submission and the first verification. Later rounds aren't awaited, so
    // they run after the release. `finally` releases it even when `follow` fails.
    const release = Interruptions.holdForSignature();
    await this.follow(this.props.txblob).finally(() => release(true));
  }

  private async follow(txblob: string): Promise<void> {
    const { outcome, engineResult, message } = await LedgerService.submitTransaction(txblob);
    // A refused transaction gets no hash in its result, so the screen offers no transaction ID to
    // copy. With any other outcome the ledger decides, whatever code the node has answered.
    if (outcome === 'refused') {
      const words = explainOutcome({ kind: 'failed', code: engineResult, message });
      this.setState({ result: { kind: 'failed', code: engineResult, message: words } });
      return;
    }
    this.setState({ isVerifying: true });
    // The hash is computed from the blob itself, so the search doesn't depend on the node's answer
    // containing one.
    await this.verify(computeBinaryTransactionHash(txblob), engineResult, message);
  }

  /** Each round takes half a minute. */
  private async verify(hash: string, engineResult: string, message: string, rounds = 20): Promise<void> {
    const verification = await LedgerService.verifyTransaction(hash);
    const result = verification.transaction && resultIn(verification.transaction);
    // The message belongs to the code of the node's first answer. The ledger may have come to another result.
    const isSame = result === undefined || result === engineResult;
    // If the node first says `tesSUCCESS` and the ledger has `tecPATH_DRY`, the screen shows
    // `tecPATH_DRY` with '-' as its description. If no transaction was found, the node's code and
    // message both stay.
    const words = isSame ? message : '-';
    this.setState({ result: { kind: verification.outcome, code: result ?? engineResult, message: words, hash } });
    // The ledger may have it later, while people still look at the screen.
    const isOpen = Navigation.openModals().includes(SubmitModal.screenName);
    // Starts another round without awaiting it, so `submit` can finish. The count goes from 20
    // down to 1, which makes at most 20 verifications, or about ten minutes. Closing the screen
    // ends the chain at the next check.
    if (verification.outcome === 'unconfirmed' && isOpen && rounds > 1)
      void this.verify(hash, engineResult, message, rounds - 1);
  }

  override render() {
    const { isVerifying, result } = this.state;
    if (!result) return <SubmittingView isVerifying={isVerifying} />;
    const { kind, code, message, hash } = result;
    return (
      <OutcomeView
        details={{
          copy: hash ? { text: hash, done: 'send.txIdCopiedToClipboard' } : undefined,
          facts: [
            { caption: 'global.code', text: code, isMono: true },
            { caption: 'global.description', text: message || '-' },
            ...(hash ? [{ caption: 'send.transactionID' as const, text: hash, isMono: true }] : []),
          ],
        }}
        isTinted
        kind={kind}
        label={Localize.t('global.close')}
        onPress={() => void Navigator.dismissModal(SubmitModal.screenName)}
        title={kind === 'succeeded' ? Localize.t('send.submittingDone') : undefined}
        subtitle={kind === 'succeeded' ? Localize.t('send.transactionSubmittedSuccessfully') : undefined}
      />
    );
  }
}
