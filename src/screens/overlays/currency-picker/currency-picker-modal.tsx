/**
 * Lets people choose the currency in which balances are valued. It is opened like a screen, not like a modal.
 */
import { Component, useState } from 'react';
import { RefreshControl, SectionList, Text, View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import type { Options } from '#/platform/navigation';
import { ResultCount } from '#/screens/components/result-count';
import { useAnswer } from '#/screens/components/use-answer';
import { BackendService } from '#/services/backend-service';
import { Caption, EmptyState, Header, Icon, SearchBar, TouchableDebounce } from '#/ui/kit';
import { type DisplayCurrency, findCurrencies } from './find-currencies';
import { styles } from './styles';

interface CurrencyPickerModalProps {
  /** The code of the selected currency. */
  selected?: string;
  /** Called with the code while the screen closes. */
  onSelect?: (code: string) => void;
}

/**
 * Number of list items that are drawn in the first pass. Rows are at least 56 high, so even 40 of
 * them take up 2240, which is more than a phone shows at once.
 */
const batch = 50;

/**
 * The screen takes care of navigation and of the answer to the caller, while `CurrencyList` loads,
 * filters and shows the currencies.
 */
export class CurrencyPickerModal extends Component<CurrencyPickerModalProps> {
  static screenName = AppScreens.Modal.CurrencyPicker;
  static options: Options = { bottomTabs: { visible: false } };

  /**
   * Pops the screen first and then tells the caller, who gets just the code and not the whole
   * currency. A press on the currency that is already selected is reported too. The back button in
   * the header pops without calling `onSelect`.
   */
  private choose = ({ code }: DisplayCurrency): void => {
    Navigator.pop();
    this.props.onSelect?.(code);
  };

  override render() {
    return (
      <View style={styles.page} testID="currency-picker-modal">
        <Header
          centerComponent={{ text: Localize.t('global.currencies') }}
          leftComponent={{ icon: 'IconChevronLeft', onPress: () => Navigator.pop() }}
        />
        <CurrencyList onSelect={this.choose} selected={this.props.selected} />
      </View>
    );
  }
}

interface CurrencyListProps {
  selected?: string;
  onSelect: (currency: DisplayCurrency) => void;
}

/**
 * Keeps the typed text in its own state and works out the sections again on each render, so the
 * loaded answer itself is never changed by a search.
 */
function CurrencyList({ selected, onSelect }: CurrencyListProps) {
  const [filter, setFilter] = useState('');
  const { state, answer, load } = useAnswer('currencies', () => BackendService.getCurrenciesList());
  const isLoading = state === 'loading';
  // The message stays while the list is loaded again.
  const [hasFailed, setHasFailed] = useState(false);
  // React allows a component to set its own state while it renders, and then renders it again at
  // once. The check of `hasFailed` is needed to end this, or the component would render forever.
  // The flag is never reset, but it has no effect once there is an answer.
  if (state === 'failed' && !hasFailed) setHasFailed(true);
  // There is no answer during the first load or after it has failed, so the sections are empty
  // then.
  const sections = answer ? findCurrencies(answer.currencies, filter) : [];
  // The search bar is outside the condition, so the typed text survives a switch between message
  // and list. While loading, an empty list shows nothing, because "no result" would be wrong
  // before the answer is there. A currency can be in both sections with the same code:
  // `SectionList` adds the section to each key, so codes need to be unique only within a section.
  return (
    <>
      <View style={styles.search}>
        <SearchBar onChangeText={setFilter} placeholder={Localize.t('settings.enterCurrencyCodeOrName')} />
      </View>
      {hasFailed && !answer ? (
        <EmptyState
          button={{ icon: 'IconRefresh', iconSize: 14, isLoading, label: Localize.t('global.tryAgain'), onPress: load }}
          text={Localize.t('settings.unableToLoadListOfCurrencies')}
        />
      ) : (
        <>
          <ResultCount search={isLoading ? '' : filter} sections={sections} />
          <SectionList
            bounces={false}
            contentContainerStyle={[AppStyles.listContent, styles.list]}
            initialNumToRender={batch}
            keyExtractor={({ code }) => code}
            ListEmptyComponent={isLoading ? null : <EmptyState text={Localize.t('global.noResultFound')} />}
            refreshControl={<RefreshControl refreshing={isLoading} />}
            renderItem={({ item }) => (
              <CurrencyRow currency={item} isSelected={item.code === selected} onPress={onSelect} />
            )}
            renderSectionHeader={({ section }) => <Caption isSection label={Localize.t(section.title)} />}
            sections={sections}
            stickySectionHeadersEnabled={false}
          />
        </>
      )}
    </>
  );
}

interface CurrencyRowProps {
  currency: DisplayCurrency;
  isSelected: boolean;
  onPress: (currency: DisplayCurrency) => void;
}

/**
 * A currency with a name reads like "USD - US Dollar", and one without a name shows the code
 * alone. If the selected currency is listed in both sections, both rows have the check mark.
 */
function CurrencyRow({ currency, isSelected, onPress }: CurrencyRowProps) {
  return (
    <TouchableDebounce
      aria-checked={isSelected}
      onPress={() => onPress(currency)}
      role="radio"
      style={styles.row}
      testID={`currency-${currency.code}`}
    >
      <Text numberOfLines={1} style={[AppStyles.subtext, AppStyles.flex1]}>
        <Text style={AppStyles.bold}>{currency.code}</Text>
        {currency.name ? ` - ${currency.name}` : null}
      </Text>
      {isSelected ? <Icon name="IconCheck" size={20} style={AppStyles.imgColorBlue} /> : null}
    </TouchableDebounce>
  );
}
