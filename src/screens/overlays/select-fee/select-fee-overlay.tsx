/**
 * Lets people choose the network fee of a transaction.
 */
import { Component, createRef } from 'react';
import { Text, View } from 'react-native';
import { AppFonts, AppSizes, AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import type { FeeLevel } from '#/ledger/network/network-fee';
import type { Options } from '#/platform/navigation';
import { FeeList } from '#/screens/components/fee-list/fee-list';
import { findHighFees } from '#/screens/components/fee-list/high-fee';
import { LevelBadge } from '#/screens/components/fee-list/level-badge';
import { nativeAmount } from '#/screens/components/native-amount';
import type { ServiceFeeLevel } from '#/services/backend-replies';
import type { Account } from '#/storage/models/account';
import { Button, OverlayPanel } from '#/ui/kit';

interface SelectFeeOverlayProps {
  availableFees: FeeLevel[];
  selectedFee?: FeeLevel;
  /**
   * Only shown, never chosen. If it is missing, the row shows an amount of 0.
   */
  serviceFee?: ServiceFeeLevel;
  /** The transaction and the account that pays. They decide whether a fee is marked as high. */
  transaction: object;
  /**
   * Used twice: for the marks on the network fees and for the check of the service fee.
   */
  payer?: Account;
  /** Called with the selected level when the user applies it. */
  onSelect?: (level: FeeLevel) => void;
}

/**
 * Picking a fee changes only the state here, and the caller learns of it when the user presses the
 * apply button. Leaving with the close button therefore drops the pick without a call.
 */
export class SelectFeeOverlay extends Component<SelectFeeOverlayProps, { selectedFee?: FeeLevel }> {
  static screenName = AppScreens.Overlay.SelectFee;
  static options: Options = { statusBar: { visible: true, style: 'light' } };

  /**
   * Starts as a copy of the prop, so the current level is marked on opening. Later changes of the
   * prop don't replace what the user has picked.
   */
  override state = { selectedFee: this.props.selectedFee };
  private readonly panel = createRef<OverlayPanel>();

  /**
   * The level is read before the panel closes and handed over in the callback of `close`. If
   * nothing was selected, the panel closes and `onSelect` isn't called.
   */
  private apply = (): void => {
    const { selectedFee } = this.state;
    this.panel.current?.close(() => selectedFee && this.props.onSelect?.(selectedFee));
  };

  override render() {
    const { availableFees, serviceFee, transaction, payer } = this.props;
    const { selectedFee } = this.state;
    // Amounts are passed as text, so the fallback is the string "0" and not a number.
    const service = serviceFee?.value ?? '0';
    // The service fee is checked by itself, without the network fee or the transaction. One
    // finding is enough to colour the amount red and add the "HIGH" badge, but it doesn't stop the
    // user from applying a level.
    const isServiceHigh = findHighFees({ serviceFee: service, payer }).length > 0;
    return (
      <OverlayPanel
        button={{ label: Localize.t('global.close') }}
        extraBottomInset
        height={AppSizes.moderateScale(520)}
        id={SelectFeeOverlay.screenName}
        ref={this.panel}
        testID="select-fee-overlay"
        title={Localize.t('events.fees')}
      >
        <FeeList
          items={availableFees}
          onItemPress={(selectedFee) => this.setState({ selectedFee })}
          payer={payer}
          selectedItem={selectedFee}
          transaction={transaction}
        />
        <View style={styles.serviceFee}>
          <Text style={[AppStyles.p, styles.label]}>{Localize.t('events.serviceFee')}</Text>
          <Text style={[styles.amount, isServiceHigh && AppStyles.colorRed]}>{nativeAmount(service)}</Text>
          {isServiceHigh ? <LevelBadge level="HIGH" /> : null}
        </View>
        <View style={styles.footer}>
          <Button label={Localize.t('global.apply')} onPress={this.apply} testID="apply-button" />
        </View>
      </OverlayPanel>
    );
  }
}

/**
 * The label takes the free width, which pushes the amount and the badge to the right. The footer's
 * automatic top margin keeps the apply button at the lower end of the panel.
 */
const styles = StyleService.create({
  // The texts are in line with those of the fees above, whose rows have a border of 3 pixels.
  serviceFee: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    minHeight: 60,
    marginTop: 10,
    paddingHorizontal: 20,
  },
  label: { flex: 1, color: '$textSecondary' },
  amount: { fontFamily: AppFonts.base.familyMonoBold, fontSize: AppFonts.subtext.size, color: '$textPrimary' },
  footer: { marginTop: 'auto', paddingBottom: AppSizes.paddingSml },
});
