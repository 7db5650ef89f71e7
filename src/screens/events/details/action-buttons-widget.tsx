/**
 * What the account can do about the event now. All but a new payment are reviewed and signed like anybody's request.
 */
import { View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { Payment } from '#/ledger/model/transactions/payment';
import { openReview } from '#/services/payload/open-review';
import { Payload } from '#/services/payload/payload';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import { Button } from '#/ui/kit';
import { type Action, ActionTypes, actionsFor, lineFor } from './actions';
import type { WidgetProps } from './widget-props';

export function ActionButtonsWidget({ item, account, isModal, isCurrent }: WidgetProps) {
  if (!account || !isCurrent || isModal) return null;
  const canSpend = AccountRepository.getSpendableAccounts().some(({ address }) => address === account.address);
  const actions = canSpend ? actionsFor(item, account) : [];
  if (actions.length === 0) return null;
  return (
    <View style={AppStyles.gapExtraSml} testID="event-actions">
      {actions.map((action) => {
        const { label, ...look } = ActionTypes[action.type];
        return (
          <Button
            key={action.type}
            label={Localize.t(label)}
            onPress={() => (item instanceof Payment ? payAgain(item, account) : act(action, account))}
            secondary={'isSecondary' in look}
          />
        );
      })}
    </View>
  );
}

function payAgain({ Destination, DestinationTag, DeliveredAmount }: Payment, account: Account): void {
  if (!Destination) return;
  void Navigator.push(AppScreens.Transaction.Payment, {
    scanResult: { to: Destination, tag: DestinationTag },
    token: DeliveredAmount && lineFor(DeliveredAmount, account),
  });
}

function act({ transaction }: Action, { address }: Account): void {
  if (!transaction) {
    void Navigator.showAlertModal({
      type: 'warning',
      text: Localize.t('events.pleaseReleaseThisEscrowUsingTheToolUsedToCreateTheEscrow'),
      buttons: [{ text: Localize.t('global.ok'), light: false, onPress: () => {} }],
    });
    return;
  }
  const request = Payload.build({ ...transaction, Account: address });
  // The event isn't what it was.
  void openReview(request, { onResolve: () => void Navigator.pop() });
}
