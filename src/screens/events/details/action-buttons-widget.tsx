/**
 * Buttons for what people can do with an event now. Except for a new payment, each button opens a transaction for
 * review, like a sign request.
 */
import { useState } from 'react';
import { View } from 'react-native';
import { Toast } from '#/app/dialogs';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { unless } from '#/base/unless';
import { needed } from '#/base/within';
import { Payment } from '#/ledger/model/transactions/payment';
import { Navigation } from '#/platform/navigation';
import { openReview } from '#/services/payload/open-review';
import { Payload } from '#/services/payload/payload';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';
import { Button } from '#/ui/kit';
import { type Action, ActionTypes, actionsFor, lineFor } from './actions';
import type { WidgetProps } from './widget-props';

/**
 * The checks stand apart from `ActionButtons`, so that the latter can rely on an account and keeps
 * state only while buttons may be shown.
 */
export function ActionButtonsWidget({ account, isModal, isCurrent, ...props }: WidgetProps) {
  if (!account || !isCurrent || isModal) return null;
  // Compares addresses, so another record of the same account counts too.
  const canSpend = AccountRepository.getSpendableAccounts().some(({ address }) => address === account.address);
  return canSpend ? <ActionButtons {...props} account={account} /> : null;
}

interface ActionButtonsProps extends Pick<WidgetProps, 'present' | 'leave'> {
  account: Account;
}

function ActionButtons({ present, account, leave }: ActionButtonsProps) {
  // `pressed` must be declared before the early return below, because React needs the same hooks
  // in each draw.
  const { item, isKnown, isGone } = present;
  const [pressed, setPressed] = useState<Action['type']>();
  const actions = isGone ? [] : actionsFor(item, account);
  if (actions.length === 0) return null;

  /**
   * Reads the object from the ledger again, because its price may have changed. If it no longer exists, its buttons
   * disappear.
   */
  const press = async ({ type }: Action) => {
    // Only the pressed button shows that it is loading, so a press on another one has to be
    // ignored here until the ledger has answered.
    if (pressed) return;
    // Taken before the wait, so that leaving the details in the meantime is noticed.
    const stay = Navigation.untilLeft(AppScreens.Transaction.Details);
    setPressed(type);
    try {
      const newest = await unless(stay, needed(present.look()));
      // The transaction is built from the newest object, not from the one on the screen. If the
      // type is no longer offered, nothing opens: a press on FINISH_ESCROW finds no match once the
      // escrow has expired and only CANCEL_ESCROW is left.
      const action = newest && actionsFor(newest, account).find((possible) => possible.type === type);
      if (action) act(action, account, leave);
    } catch {
      // People who have left the details no longer wait for this answer, so they aren't told.
      if (!stay.aborted) Toast(Localize.t('global.unableToConnectToXRPLNodePleaseCheckYourConnection'));
    }
    // Also reached after a failure, so the buttons can be pressed again.
    setPressed(undefined);
  };
  return (
    <View style={AppStyles.gapExtraSml} testID="event-actions">
      {actions.map((action) => {
        const { label, ...look } = ActionTypes[action.type];
        // A payment skips `press`, because its form is filled from the past transaction and needs
        // nothing new from the ledger.
        return (
          <Button
            isDisabled={!isKnown}
            isLoading={pressed === action.type}
            key={action.type}
            label={Localize.t(label)}
            onPress={() => (item instanceof Payment ? payAgain(item, account) : void press(action))}
            secondary={'isSecondary' in look}
          />
        );
      })}
    </View>
  );
}

/**
 * Passes on the recipient, the tag and the token, but not the amount.
 */
function payAgain({ Destination, DestinationTag, DeliveredAmount }: Payment, account: Account): void {
  if (!Destination) return;
  void Navigator.push(AppScreens.Transaction.Payment, {
    scanResult: { to: Destination, tag: DestinationTag },
    token: DeliveredAmount && lineFor(DeliveredAmount, account),
  });
}

/**
 * An action without a transaction can't be signed here, such as finishing an escrow that has a
 * condition. People get an explanation instead.
 */
function act({ transaction }: Action, { address }: Account, leave: () => void): void {
  if (!transaction) {
    void Navigator.showAlertModal({
      type: 'warning',
      text: Localize.t('events.pleaseReleaseThisEscrowUsingTheToolUsedToCreateTheEscrow'),
      buttons: [{ text: Localize.t('global.ok'), light: false, onPress: () => {} }],
    });
    return;
  }
  // `Account` comes last, so it wins over one that the transaction might already have.
  const request = Payload.build({ ...transaction, Account: address });
  // After the signature, the event is out of date, so its details close.
  void openReview(request, { onResolve: leave });
}
