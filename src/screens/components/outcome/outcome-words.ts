/**
 * Explains why a transaction has failed, as far as the app knows the reason.
 */

import { quote } from '#/base/foreign-text';
import { Localize } from '#/base/localize';
import { HexEncoding } from '#/base/strings';
import type { SignableTransaction } from '#/ledger/model/factory';
import { isBusy } from '#/ledger/network/submit-verdict';
import type { SigningOutcome } from '#/services/signing/signing-run';

type Failed = Extract<SigningOutcome, { kind: 'failed' }>;

export function explainOutcome({ code, message }: Failed, transaction?: SignableTransaction): string {
  if (code === 'tecPATH_PARTIAL' || code === 'tecPATH_DRY' || code === 'tefPAST_SEQ')
    return Localize.t(`errors.${code}`);
  if (code === 'tecHOOK_REJECTED') {
    const returned = transaction?.HookExecution()[0]?.HookReturnString;
    const hookReturnString = typeof returned === 'string' ? quote(HexEncoding.toUTF8(returned)) : '';
    return Localize.t('errors.tecHOOK_REJECTED', { hookReturnString });
  }
  if (isBusy(code)) return Localize.t('payload.nodeCannotTell');
  return message || 'No Description';
}
