/**
 * Lets people choose the currency in which balances are valued. It is opened like a screen, not like a modal.
 */
import { RefreshControl, SectionList, Text, View } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import { Localize } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { needed } from '#/base/within';
import { afterInteractions } from '#/platform/interactions';
import type { Options } from '#/platform/navigation';
import { ResultCount } from '#/screens/components/result-count';
import { BackendService } from '#/services/backend-service';
import { Caption, EmptyState, Header, Icon, SearchBar, TouchableDebounce } from '#/ui/kit';
import { Closable } from '#/ui/kit/closable';
import { type Currencies, type DisplayCurrency, findCurrencies } from './find-currencies';
import { styles } from './styles';

interface CurrencyPickerModalProps {
  /** The code of the selected currency. */
  selected?: string;
  /** Called with the code while the screen closes. */
  onSelect?: (code: string) => void;
}

interface State {
  isLoading: boolean;
  hasFailed: boolean;
  currencies: Currencies;
  filter: string;
}

const logger = LoggerService.createLogger('CurrencyPicker');
const batch = 50;

export class CurrencyPickerModal extends Closable<CurrencyPickerModalProps, State> {
  static screenName = AppScreens.Modal.CurrencyPicker;
  static options: Options = { bottomTabs: { visible: false } };

  override state: State = { isLoading: true, hasFailed: false, currencies: { popular: [], all: [] }, filter: '' };

  override componentDidMount(): void {
    this.untilClosed(afterInteractions(this.load));
  }

  private load = async (): Promise<void> => {
    this.setState({ isLoading: true });
    try {
      // A late answer is still shown.
      const shown = BackendService.getCurrenciesList().then(({ currencies }) =>
        this.setState({ currencies, hasFailed: false }),
      );
      await needed(shown);
    } catch (failure) {
      logger.warn('getCurrenciesList', failure);
      // An earlier request may have had a late answer.
      this.setState(({ currencies }) => ({ hasFailed: currencies.all.length === 0 }));
    }
    this.setState({ isLoading: false });
  };

  private choose = ({ code }: DisplayCurrency): void => {
    Navigator.pop();
    this.props.onSelect?.(code);
  };

  override render() {
    const { hasFailed, isLoading } = this.state;
    return (
      <View style={styles.page} testID="currency-picker-modal">
        <Header
          centerComponent={{ text: Localize.t('global.currencies') }}
          leftComponent={{ icon: 'IconChevronLeft', onPress: () => Navigator.pop() }}
        />
        <View style={styles.search}>
          <SearchBar
            onChangeText={(filter) => this.setState({ filter })}
            placeholder={Localize.t('settings.enterCurrencyCodeOrName')}
          />
        </View>
        {hasFailed ? (
          <EmptyState
            button={{
              icon: 'IconRefresh',
              iconSize: 14,
              isLoading,
              label: Localize.t('global.tryAgain'),
              onPress: this.load,
            }}
            text={Localize.t('settings.unableToLoadListOfCurrencies')}
          />
        ) : (
          this.renderList()
        )}
      </View>
    );
  }

  private renderList() {
    const { currencies, filter, isLoading } = this.state;
    const sections = findCurrencies(currencies, filter);
    return (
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
            <CurrencyRow currency={item} isSelected={item.code === this.props.selected} onPress={this.choose} />
          )}
          renderSectionHeader={({ section }) => <Caption isSection label={Localize.t(section.title)} />}
          sections={sections}
          stickySectionHeadersEnabled={false}
        />
      </>
    );
  }
}

interface CurrencyRowProps {
  currency: DisplayCurrency;
  isSelected: boolean;
  onPress: (currency: DisplayCurrency) => void;
}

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
