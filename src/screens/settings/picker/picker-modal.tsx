/**
 * One choice from a short list. Pushed like a screen.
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
  /** The value in use. */
  selected?: PickerItem['value'];
  /** Called when the picker is gone, also for the item in use. A method: its owner knows which values there are. */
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
