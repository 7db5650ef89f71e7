/**
 * Explains why a transaction has failed or has no result yet, as far as the app knows the reason.
 */

import { LONGEST_TEXT, quote } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { HexEncoding } from '#/base/strings';
import type { SignableTransaction } from '#/ledger/model/factory';
import { isBusy } from '#/ledger/network/submit-verdict';
import type { SigningOutcome } from '#/services/signing/signing-run';
import type { OutcomeDetailsProps } from './outcome-details';

/** The ledger's number for a hook that let the transaction pass. */
const ACCEPTED = 3;

type Failed = Extract<SigningOutcome, { kind: 'failed' }>;
type Unconfirmed = Extract<SigningOutcome, { kind: 'unconfirmed' }>;

export function troubleDetails(outcome: Failed | Unconfirmed, transaction?: SignableTransaction): OutcomeDetailsProps {
  if (outcome.kind === 'unconfirmed') {
    return { facts: [{ caption: 'global.description', text: Localize.t('send.verificationFailedDescription') }] };
  }
  const { code, message } = outcome;
  return {
    copy: { text: message || code, done: 'send.resultCopiedToClipboard' },
    facts: [
      { caption: 'global.code', text: code, isMono: true },
      { caption: 'global.description', text: explainOutcome(outcome, transaction) },
    ],
  };
}

export function explainOutcome({ code, message }: Failed, transaction?: SignableTransaction): string {
  if (code === 'tecPATH_PARTIAL' || code === 'tecPATH_DRY' || code === 'tefPAST_SEQ' || code === 'tefMAX_LEDGER')
    return Localize.t(`errors.${code}`);
  if (code === 'tecHOOK_REJECTED') {
    // The hooks before the one that refused have accepted.
    const returned = transaction?.HookExecution().find(({ HookResult }) => HookResult !== ACCEPTED)?.HookReturnString;
    // People need the whole reason, because its end may say what to do.
    const reason = typeof returned === 'string' ? HexEncoding.toUTF8(returned) : '';
    const hookReturnString = quote(reason, LONGEST_TEXT);
    return Localize.t('errors.tecHOOK_REJECTED', { hookReturnString });
  }
  if (isBusy(code)) return Localize.t('payload.nodeCannotTell');
  return message || 'No Description';
}
