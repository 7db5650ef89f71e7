/**
 * Holds the slide if the ledgers of the node are old, because a signature would expire before it arrives.
 */
import { useEffect, useState } from 'react';
import { Localize } from '#/base/localize';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { useHold } from './holds';
import { RowList } from './row-list';
import { notice } from './rows';
import type { TemplateProps } from './template-props';

export function NodeBehind(props: TemplateProps) {
  const { payload, transaction } = props;
  const [isBehind, setIsBehind] = useState(() => LedgerService.isBehind());
  // If several people sign, the request has set the expiry already.
  const isInTheWay = isBehind && transaction.InstanceType !== 'PseudoTransaction' && !payload.isMultiSign();
  useHold(isInTheWay);

  useEffect(() => {
    const look = () => setIsBehind(LedgerService.isBehind());
    NetworkService.onEvent('ledger', look);
    return () => NetworkService.offEvent('ledger', look);
  }, []);

  return isInTheWay ? <RowList review={props} rows={[notice('error', Localize.t('payload.nodeIsBehind'))]} /> : null;
}
