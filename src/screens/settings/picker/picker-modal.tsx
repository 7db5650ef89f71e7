/**
 * Lets people choose one item from a short list. Open it with `Navigator.push`.
 */
import { Component } from 'react';
import { Text } from 'react-native';
import { Navigator } from '#/app/navigation/navigator';
import { AppStyles, StyleService } from '#/app/theme';
import { AppScreens } from '#/base/constants';
import type { Options } from '#/platform/navigation';
import { Page } from '#/screens/components/page';
import { Icon, TouchableDebounce } from '#/ui/kit';

interface PickerItem {
  value: string | number;
  title: string;
}

interface PickerModalProps {
  title: string;
  description?: string;
  items: PickerItem[];
  /** The current value. */
  selected?: PickerItem['value'];
  /**
   * Called after the picker has closed, even if people choose the current value again. It is declared as a method, so
   * that callers can use the exact type of their values.
   */
  onSelect?(item: Pick<PickerItem, 'value'>): void;
}

export class PickerModal extends Component<PickerModalProps> {
  static screenName = AppScreens.Global.Picker;
  static options: Options = { bottomTabs: { visible: false } };

  private choose = async (item: PickerItem): Promise<void> => {
    await Navigator.pop();
    this.props.onSelect?.(item);
  };

  override render() {
    const { title, description, items, selected } = this.props;
    return (
      <Page testID="picker-modal" title={title}>
        {description ? <Text style={[AppStyles.pbold, styles.description]}>{description}</Text> : null}
        {items.map((item) => (
          <TouchableDebounce
            aria-checked={item.value === selected}
            key={item.value}
            onPress={() => this.choose(item)}
            role="radio"
            style={styles.row}
            testID={`picker-${item.value}`}
          >
            <Text style={[AppStyles.p, AppStyles.flex1]}>{item.title}</Text>
            {item.value === selected ? <Icon name="IconCheck" size={20} style={AppStyles.imgColorBlue} /> : null}
          </TouchableDebounce>
        ))}
      </Page>
    );
  }
}

const styles = StyleService.create({
  description: { marginBottom: 10 },
  row: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 15,
    minHeight: 56,
    borderBottomColor: '$transparentContrast',
    borderBottomWidth: 1,
  },
});
