/**
 * A field with one of many choices. A press on the field opens the list of all choices below it.
 */
import { Component, createRef, type ReactNode } from 'react';
import { Modal, ScrollView, type StyleProp, Text, TouchableWithoutFeedback, View, type ViewStyle } from 'react-native';
import { AppSizes, AppStyles } from '#/app/theme';
import { Localize } from '#/base/localize';
import { shape } from '#/platform/shapes';
import { Icon } from '#/ui/kit/icon/icon';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';
import { styles } from './styles';

export interface AccordionPickerProps<Item> {
  items?: readonly Item[];
  /**
   * Compared by key and not by identity, so a fresh copy of an item is still found in `items`.
   */
  selectedItem?: Item;
  /** Returns a key that differs for each item. Without it, the first item counts as selected. */
  keyExtractor?: (item: Item) => string | number;
  /**
   * Draws the choice in the field, where `isSelected` is `true`, and also the content of each row.
   * Both places are 70 high, so the result must fit in.
   */
  renderItem?: (item: Item, isSelected: boolean) => ReactNode;
  onSelect?: (item: Item) => void;
  /** Called instead of opening the list. The small button at the end of the field still opens it. */
  onPress?: () => void;
  onExpand?: () => void;
  containerStyle?: StyleProp<ViewStyle>;
}

interface State {
  isExpanded: boolean;
  selectedIndex: number;
  /** The position of the list: directly below the field, and as wide as the control. */
  anchor: { left: number; top: number; width: number };
}

/**
 * A row with its gap: 70 for the item and 2 for the margin above it, both from `styles`.
 */
const ROW_HEIGHT = 72;

export class AccordionPicker<Item> extends Component<AccordionPickerProps<Item>, State> {
  /**
   * React calls this before each render, also after `setState`, so the props win over an index in
   * the state. With the keys a, b and c, a `selectedItem` with the key c gives 2. If its key is
   * missing in `items`, the previous index stays.
   */
  static getDerivedStateFromProps<Item>(props: AccordionPickerProps<Item>, state: State): Partial<State> {
    const { items = [], selectedItem, keyExtractor } = props;
    if (selectedItem === undefined || !keyExtractor) return { selectedIndex: 0 };
    const key = keyExtractor(selectedItem);
    const index = items.findIndex((item) => keyExtractor(item) === key);
    return { selectedIndex: index < 0 ? state.selectedIndex : index };
  }

  /**
   * The zeros of `anchor` are never seen, because `open` sets the measured position together with
   * `isExpanded`.
   */
  override state: State = { isExpanded: false, selectedIndex: 0, anchor: { left: 0, top: 0, width: 0 } };
  private readonly container = createRef<View>();

  open = (): void => {
    if (this.state.isExpanded) return;
    // The list is drawn in a `Modal`, outside the layout of the field, so it needs a position in
    // the window. A field at top 100 with a height of 80 puts the list at 180.
    this.container.current?.measureInWindow((left, top, width, height) => {
      this.setState({ isExpanded: true, anchor: { left, top: top + height, width } });
    });
    // Doesn't wait for the measurement, so the list may not be visible yet.
    this.props.onExpand?.();
  };

  close = (): void => this.setState({ isExpanded: false });

  toggle = (): void => {
    // With a single item there is nothing to choose, and missing `items` count as none. `open`
    // itself has no such check.
    if ((this.props.items?.length ?? 0) < 2) return;
    if (this.state.isExpanded) this.close();
    else this.open();
  };

  /** Selects the item at this index. The selection only lasts while `selectedItem` isn't one of the `items`. */
  setSelectedIndex = (selectedIndex: number): void => this.setState({ selectedIndex });

  /**
   * Closes the list before the owner hears of the choice. An owner that passes `selectedItem` must
   * store the new item, because the next render derives the index from the props again.
   */
  private select(item: Item, index: number): void {
    this.setState({ selectedIndex: index, isExpanded: false });
    this.props.onSelect?.(item);
  }

  override render() {
    const { items = [], containerStyle } = this.props;
    if (items.length === 0) {
      return (
        <View style={containerStyle}>
          <Text style={[AppStyles.p, AppStyles.strong, styles.empty]}>No Item available</Text>
        </View>
      );
    }
    const { isExpanded } = this.state;
    return (
      <View
        ref={this.container}
        style={[styles.container, containerStyle, isExpanded && items.length > 1 && styles.containerExpanded]}
      >
        {this.renderField(items)}
        <Modal onRequestClose={this.close} transparent visible={isExpanded}>
          {this.renderList(items)}
        </Modal>
      </View>
    );
  }

  private renderField(items: readonly Item[]) {
    const { isExpanded, selectedIndex } = this.state;
    const selected = items[selectedIndex];
    // The index may lie behind the end of the list after `items` has become shorter.
    if (selected === undefined) return null;
    return (
      <View {...shape.empty} style={styles.item}>
        <TouchableDebounce activeOpacity={0.9} onPress={this.props.onPress ?? this.toggle} style={styles.choice}>
          {this.props.renderItem?.(selected, true)}
        </TouchableDebounce>
        {items.length > 1 ? (
          <TouchableDebounce
            accessibilityLabel={Localize.t('global.select')}
            aria-expanded={isExpanded}
            onPress={this.toggle}
            style={styles.toggle}
          >
            <Icon name={isExpanded ? 'IconChevronUp' : 'IconChevronDown'} size={20} style={styles.toggleIcon} />
          </TouchableDebounce>
        ) : null}
      </View>
    );
  }

  private renderList(items: readonly Item[]) {
    const { anchor, selectedIndex } = this.state;
    // Three rows need 3 * 72 + 10 = 226, where 10 is the padding above and below them. A longer
    // list stops at half of the screen height and scrolls.
    const height = Math.min(items.length * ROW_HEIGHT + 10, AppSizes.screen.heightHalf);
    return (
      <>
        <TouchableWithoutFeedback accessible={false} focusable={false} onPress={this.close}>
          <View style={styles.layer} />
        </TouchableWithoutFeedback>
        <ScrollView role="radiogroup" style={[styles.list, anchor, { height }]}>
          {items.map((item, index) => (
            <TouchableDebounce
              key={this.props.keyExtractor?.(item) ?? index}
              aria-checked={index === selectedIndex}
              activeOpacity={0.8}
              onPress={() => this.select(item, index)}
              role="radio"
              style={[styles.item, styles.row, index === selectedIndex && styles.rowSelected]}
            >
              <View style={styles.choice}>{this.props.renderItem?.(item, index === selectedIndex)}</View>
              {index === selectedIndex ? <Icon name="IconCheck" size={25} style={styles.checkMark} /> : null}
            </TouchableDebounce>
          ))}
        </ScrollView>
      </>
    );
  }
}
