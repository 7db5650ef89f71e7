/**
 * Filters the list of tokens by a text or by switches. Another button lets people sort the list.
 */
import { useRef } from 'react';
import { View } from 'react-native';
import { AppSizes, type ImageName } from '#/app/theme';
import { Localize } from '#/base/localize';
import { shape } from '#/platform/shapes';
import { Icon, SearchBar, TouchableDebounce } from '#/ui/kit';
import type { Filters } from './lines';
import { styles } from './styles';

interface ListFilterProps {
  filters: Filters;
  onFilterChange: (filters: Filters) => void;
  onReorderPress: () => void;
}

export function ListFilter({ filters, onFilterChange, onReorderPress }: ListFilterProps) {
  const search = useRef<SearchBar>(null);
  const { text, favorite = false, hideZero = false } = filters;

  /**
   * Changes a switch. It empties the text field first, because the field reports that as a change of the filters, too.
   */
  const turn = (change: Filters) => {
    if (text) search.current?.clearText();
    onFilterChange({ favorite, hideZero, ...change });
  };

  return (
    <View style={styles.filter}>
      <SearchBar
        clearButtonVisibility="focus"
        containerStyle={styles.search}
        height={AppSizes.scale(35)}
        iconSize={15}
        onChangeText={(typed) => onFilterChange({ text: typed })}
        onClearButtonPress={() => search.current?.blur()}
        placeholder={Localize.t('global.filter')}
        ref={search}
      />
      <FilterButton icon="IconReorder" label={Localize.t('home.changeOrder')} onPress={onReorderPress} />
      <FilterButton
        highlight={styles.favorites}
        icon="IconStarFull"
        isOn={favorite}
        label={Localize.t('global.favorite')}
        onPress={() => turn({ favorite: !favorite })}
      />
      <FilterButton
        highlight={styles.zeros}
        icon={hideZero ? 'IconHideZero' : 'IconShowZero'}
        isOn={hideZero}
        label={Localize.t('home.hideZeroBalances')}
        onPress={() => turn({ hideZero: !hideZero })}
      />
    </View>
  );
}

interface FilterButtonProps {
  icon: ImageName;
  label: string;
  isOn?: boolean;
  /** The style of the button while its filter is on. */
  highlight?: typeof styles.favorites | typeof styles.zeros;
  onPress: () => void;
}

function FilterButton({ icon, label, isOn, highlight, onPress }: FilterButtonProps) {
  return (
    <TouchableDebounce
      {...shape.empty}
      accessibilityLabel={label}
      aria-pressed={isOn}
      onPress={onPress}
      style={[styles.filterButton, isOn && highlight]}
    >
      <Icon name={icon} size={16} style={isOn ? styles.iconOn : styles.iconOff} />
    </TouchableDebounce>
  );
}
