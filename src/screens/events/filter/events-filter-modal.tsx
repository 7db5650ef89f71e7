/**
 * Lets people choose the filters of the events list. The list only changes when they apply them.
 */
import { SafeAreaView, View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppFonts, AppSizes, AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { NetworkService } from '#/ledger/network/network-service';
import { onBackKey } from '#/platform/back-key';
import { followAccounts } from '#/screens/components/use-accounts';
import { CoreRepository } from '#/storage/repositories';
import { Button, Caption, Footer, KeyboardAwareScrollView, SheetHeader } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { assetName, choiceNames, type EventFilters, TransactionGroups } from './filters';

/**
 * Each callback is optional, and at most one of them runs for a single press: `onApply` from the
 * button in the footer, `onDismiss` from cancel or the back key.
 */
interface EventsFilterModalProps {
  currentFilters?: EventFilters;
  /**
   * Receives the complete set of filters, not just the changed ones. A choice that was removed
   * stays as a key with the value `undefined`, so test the values rather than the presence of
   * keys.
   */
  onApply?: (filters: EventFilters) => void;
  /** Called when people leave without applying the filters. */
  onDismiss?: () => void;
}

/**
 * A question without a title continues the one above it, as the amount does after "smaller" or
 * "bigger". `field` also serves as the React key, so a field can have only one question.
 */
interface Question {
  title?: string;
  field: keyof EventFilters;
  /** A value and its label. */
  options: [value: string, label: string][];
}

/** Makes the area for taps larger than the button, up to the next row. */
const aroundOption = { top: 5, bottom: 5 };

/**
 * Strings, because an option's value is compared with the stored filter by `===`. Each one is also
 * its own label.
 */
const bounds = ['10', '25', '50', '100', '250', '500', '1000'];

export class EventsFilterModal extends Closable<EventsFilterModalProps, { filters: EventFilters }> {
  static screenName = AppScreens.Modal.FilterEvents;

  /**
   * A copy, so choices made here leave the caller's object untouched until they are applied.
   * Without `currentFilters` the spread gives an empty object, and nothing is chosen.
   */
  override state = { filters: { ...this.props.currentFilters } };
  private readonly account = CoreRepository.getDefaultAccount();

  /**
   * The back key takes the same path as the cancel button, so `onDismiss` is called for it too.
   */
  override componentDidMount(): void {
    const backKey = onBackKey(EventsFilterModal.screenName, () => {
      this.dismiss();
      return true;
    });
    // The asset options are computed from the account during rendering, not from state or props,
    // so an update has to be forced when the accounts change.
    this.untilClosed(
      backKey,
      // The tokens of the account may still be loading.
      followAccounts(() => this.forceUpdate()),
    );
  }

  /**
   * An arrow function, because it is handed to the header as a callback and must keep its `this`.
   * The callback of the props doesn't wait until the modal has closed.
   */
  private readonly dismiss = (): void => {
    void Navigator.dismissModal(EventsFilterModal.screenName);
    this.props.onDismiss?.();
  };

  private readonly apply = (): void => {
    void Navigator.dismissModal(EventsFilterModal.screenName);
    this.props.onApply?.(this.state.filters);
  };

  /** A second tap removes the choice. */
  private toggle(field: keyof EventFilters, value: string): void {
    // Each field holds one value at most. With "50" chosen, a tap on "100" replaces it, and
    // another tap on "100" sets the field to `undefined`. The updater form builds on the latest
    // state, so quick taps on different fields don't overwrite each other.
    this.setState(({ filters }) => ({
      filters: { ...filters, [field]: filters[field] === value ? undefined : value },
    }));
  }

  /**
   * Built again for each render, in the order of display. The bounds must stay directly below the
   * amount question, because they have no title of their own.
   */
  private get questions(): Question[] {
    const native = NetworkService.getNativeAsset();
    // Without a valid account, or while it has no lines, only the native asset is offered.
    const held = this.account?.isValid() ? [...(this.account.lines ?? [])] : [];
    // The set keeps the native asset first and merges tokens that share a code: lines with USD,
    // USD and EUR add two options. This also keeps the React keys of the options unique. Lines
    // without a currency code are dropped.
    const codes = new Set([native, ...held.flatMap(({ currency }) => currency?.currencyCode ?? [])]);
    return [
      {
        title: Localize.t('global.direction'),
        field: 'ExpenseType',
        options: [
          ['Income', Localize.t('global.income')],
          ['Outcome', Localize.t('global.outcome')],
        ],
      },
      {
        title: Localize.t('events.transactionType'),
        field: 'TransactionType',
        options: TransactionGroups.map((type) => [type, Localize.t(choiceNames[type])]),
      },
      {
        title: Localize.t('global.asset'),
        field: 'Currency',
        options: [...codes].map((code) => [code, assetName(code)]),
      },
      {
        title: Localize.t('global.amount'),
        field: 'AmountIndicator',
        options: [
          ['Smaller', Localize.t('events.smallerThan')],
          ['Bigger', Localize.t('events.biggerThan')],
        ],
      },
      { field: 'Amount', options: bounds.map((bound) => [bound, bound]) },
    ];
  }

  override render() {
    return (
      <SafeAreaView style={styles.page} testID="events-filter-view">
        <View style={styles.header}>
          <SheetHeader
            button={{ label: Localize.capitals(Localize.t('global.cancel')), onPress: this.dismiss }}
            title={Localize.t('global.filter')}
          />
        </View>
        <KeyboardAwareScrollView contentContainerStyle={styles.content} style={AppStyles.stretchSelf}>
          {this.questions.map(({ title, field, options }) => (
            <View key={field}>
              {title ? <Caption isSection label={title} /> : null}
              <View style={[styles.options, !title && styles.more]}>
                {options.map(([value, label]) => {
                  // Decides both the look of the button and what screen readers announce, so the
                  // two can't differ.
                  const isChosen = this.state.filters[field] === value;
                  return (
                    <Button
                      aria-selected={isChosen}
                      hitSlop={aroundOption}
                      key={value}
                      label={label}
                      light={!isChosen}
                      onPress={() => this.toggle(field, value)}
                      roundedSmall
                      style={styles.option}
                      textStyle={!isChosen && styles.label}
                    />
                  );
                })}
              </View>
            </View>
          ))}
        </KeyboardAwareScrollView>
        <Footer safeArea>
          <Button label={Localize.t('global.apply')} onPress={this.apply} />
        </Footer>
      </SafeAreaView>
    );
  }
}

const { paddingSml, paddingExtraSml } = AppSizes;

/**
 * `more` is applied after `options`, so its top padding replaces the 5 there.
 */
const styles = StyleService.create({
  page: { flex: 1, backgroundColor: '$background' },
  header: { paddingHorizontal: paddingSml, paddingTop: paddingSml },
  content: { paddingHorizontal: paddingSml, paddingBottom: paddingSml },
  options: { flexDirection: 'row', flexWrap: 'wrap', gap: paddingExtraSml, paddingTop: 5 },
  more: { paddingTop: paddingExtraSml },
  option: { paddingHorizontal: 15 },
  label: { fontFamily: AppFonts.base.family },
});
