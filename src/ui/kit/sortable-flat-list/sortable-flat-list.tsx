/**
 * A list that people can sort, by dragging a row after a long press or with the arrow keys. All rows have the same
 * height, so only those near the visible part are drawn.
 */
import { createRef, type ReactNode } from 'react';
import {
  AccessibilityInfo,
  Dimensions,
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  PanResponder,
  ScrollView,
  type StyleProp,
  View,
  type ViewStyle,
} from 'react-native';
import { Localize } from '#/base/localize';
import { onKeyPress } from '#/platform/key-presses';
import { beginWith, readFrom, wasByHand } from '#/platform/navigation/elements';
import { focusable } from '#/platform/navigation/successor';
import { Closable } from '#/ui/kit/closable';
import { holdScrolling } from './hold-scrolling';
import { placeAt, reordered, shiftedPlace } from './order';
import { SortableRow } from './row';

export interface SortableFlatListProps<Item> {
  /** An array, or a live result of the database. */
  dataSource: ArrayLike<Item>;
  renderItem: (row: { item: Item; index: number }) => ReactNode;
  /** Draws a button above the row. The button can't be inside the row, because the row itself is a button. */
  renderButton?: (row: { item: Item; index: number }) => ReactNode;
  keyExtractor: (item: Item, index: number) => string;
  itemHeight: number;
  separatorHeight?: number;
  sortable?: boolean;
  /** Called with the complete list in its new order. */
  onDataChange?: (items: Item[]) => void;
  onItemPress?: (item: Item) => void;
  renderEmptyList?: () => ReactNode;
  contentContainerStyle?: StyleProp<ViewStyle>;
  testID?: string;
}

interface State {
  /** The height of the visible part. Until it is measured, the list draws the rows that fill the window. */
  height: number;
  /** The index of the first visible row. */
  first: number;
  /** The row that people hold, and the distance of its upper edge from the top of the list. */
  held?: { index: number; top: number };
  /** The key of the row that was held last. */
  lastHeld?: string;
}

/** The distance that the list scrolls in each frame while people hold a row near an end of the visible part. */
const scrollStep = 8;

export class SortableFlatList<Item> extends Closable<SortableFlatListProps<Item>, State> {
  override state: State = { height: Dimensions.get('window').height / 2, first: 0 };
  private readonly scrollView = createRef<ScrollView>();
  private readonly content = createRef<View>();
  private offset = 0;
  /**
   * The positions of the row and of the list when the drag began, and the distance that the finger has moved since
   * then.
   */
  private drag?: { top: number; offset: number; moved: number };
  private focusedKey?: string;
  private releaseScrolling = () => {};

  private readonly pan = PanResponder.create({
    // The pressed row handles the touch until the finger moves.
    onMoveShouldSetPanResponderCapture: () => this.startDrag(),
    onPanResponderMove: (_, { dy }) => this.follow(dy),
    onPanResponderTerminationRequest: () => false,
    onPanResponderRelease: () => this.drop(),
    onPanResponderTerminate: () => this.putBack(),
  });

  override componentDidMount(): void {
    const keys = onKeyPress(
      () => this.content.current,
      (key) => this.moveFocused(key),
    );
    this.untilClosed(keys, () => {
      this.drag = undefined;
      this.releaseScrolling();
    });
    this.holdScrolling();
  }

  override componentDidUpdate(before: SortableFlatListProps<Item>): void {
    if (before.sortable === this.props.sortable) return;
    this.holdScrolling();
    if (!this.props.sortable) return;
    AccessibilityInfo.announceForAccessibility(Localize.t('home.arrowKeysMoveItem'));
    // The pressed button may have disappeared. After a key, the arrow keys move the first item at once. After a press by
    // hand, they are meant for the page, and the Tab key leads to the first item.
    const content = this.content.current as unknown as HTMLElement | null;
    const row = content?.querySelector<HTMLElement>(focusable);
    if (!content || !row) return;
    if (wasByHand()) readFrom(content);
    else beginWith(row);
  }

  private holdScrolling(): void {
    this.releaseScrolling();
    this.releaseScrolling = this.props.sortable
      ? holdScrolling(this.content.current, () => this.held !== undefined)
      : () => {};
  }

  private get pitch(): number {
    return this.props.itemHeight + (this.props.separatorHeight ?? 0);
  }

  /** The row that people hold. It is `undefined` if the data has changed and another row is in its place. */
  private get held(): State['held'] {
    const { held, lastHeld } = this.state;
    const isThere = held && held.index < this.props.dataSource.length && this.keyAt(held.index) === lastHeld;
    return isThere ? held : undefined;
  }

  private keyAt(index: number): string {
    const { dataSource, keyExtractor } = this.props;
    return keyExtractor(dataSource[index] as Item, index);
  }

  pickUp(index: number): void {
    this.setState({ held: { index, top: index * this.pitch }, lastHeld: this.keyAt(index) });
  }

  /** Called when the finger leaves the row. Either people have let the row go, or they are beginning to drag it. */
  letGo(): void {
    if (this.held && !this.drag) this.putBack();
  }

  private startDrag(): boolean {
    const { held } = this;
    if (!held) return false;
    this.drag = { top: held.top, offset: this.offset, moved: 0 };
    requestAnimationFrame(this.scrollAtEnds);
    return true;
  }

  private follow(moved: number): void {
    const { drag } = this;
    if (!drag) return;
    drag.moved = moved;
    const top = drag.top + moved + this.offset - drag.offset;
    this.setState(({ held }) => ({ held: held && { ...held, top } }));
  }

  private readonly scrollAtEnds = () => {
    const { held } = this;
    if (!this.drag || !held) return;
    const above = held.top - this.offset;
    const below = this.state.height - above - this.props.itemHeight;
    const near = this.props.itemHeight / 2;
    const step = above < near ? -scrollStep : below < near ? scrollStep : 0;
    if (step) this.scrollView.current?.scrollTo({ y: this.offset + step, animated: false });
    requestAnimationFrame(this.scrollAtEnds);
  };

  private drop(): void {
    const { held } = this;
    this.putBack();
    if (held) this.move(held.index, placeAt(held.top, this.pitch, this.props.dataSource.length));
  }

  private putBack(): void {
    this.drag = undefined;
    this.setState({ held: undefined });
  }

  private move(from: number, to: number): void {
    if (to !== from) this.props.onDataChange?.(reordered(this.props.dataSource, from, to));
  }

  focusRow(index: number | undefined): void {
    this.focusedKey = index === undefined ? undefined : this.keyAt(index);
  }

  private moveFocused(pressed: string): boolean {
    const step = { ArrowUp: -1, ArrowDown: 1 }[pressed];
    if (!step || !this.props.sortable || this.focusedKey === undefined) return false;
    const { length } = this.props.dataSource;
    const from = Array.from({ length }, (_, index) => this.keyAt(index)).indexOf(this.focusedKey);
    const to = from + step;
    if (from < 0 || to < 0 || to >= length) return true;
    this.move(from, to);
    AccessibilityInfo.announceForAccessibility(`${to + 1} / ${length}`);
    return true;
  }

  private readonly handleScroll = ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
    this.offset = nativeEvent.contentOffset.y;
    const first = Math.max(Math.floor(this.offset / this.pitch), 0);
    if (first !== this.state.first) this.setState({ first });
    if (this.drag) this.follow(this.drag.moved);
  };

  /** Returns the visible rows, as many rows before and after them, and the row that people hold. */
  private drawnRows(): number[] {
    const { first, height } = this.state;
    const { held } = this;
    const room = Math.ceil(height / this.pitch);
    const start = Math.max(first - room, 0);
    const end = Math.min(first + 2 * room, this.props.dataSource.length);
    const rows = Array.from({ length: Math.max(end - start, 0) }, (_, position) => start + position);
    return held && (held.index < start || held.index >= end) ? [...rows, held.index] : rows;
  }

  override render() {
    const { contentContainerStyle, dataSource, itemHeight, renderEmptyList, testID } = this.props;
    const { held } = this;
    const { lastHeld } = this.state;
    const count = dataSource.length;
    if (count === 0) return renderEmptyList?.() ?? null;

    const target = held && placeAt(held.top, this.pitch, count);
    const topOf = (index: number) => {
      if (!held || target === undefined) return index * this.pitch;
      return index === held.index ? held.top : shiftedPlace(index, held.index, target) * this.pitch;
    };
    return (
      <ScrollView
        onLayout={({ nativeEvent }) => this.setState({ height: nativeEvent.layout.height })}
        onScroll={this.handleScroll}
        ref={this.scrollView}
        scrollEventThrottle={16}
        testID={testID}
      >
        <View
          ref={this.content}
          style={[contentContainerStyle, { height: count * this.pitch }]}
          {...this.pan.panHandlers}
        >
          {this.drawnRows().map((index) => (
            <SortableRow
              drawing={this.props}
              height={itemHeight}
              index={index}
              isHeld={index === held?.index}
              item={dataSource[index] as Item}
              key={this.keyAt(index)}
              list={this}
              top={topOf(index)}
              wasHeld={lastHeld === this.keyAt(index)}
            />
          ))}
        </View>
      </ScrollView>
    );
  }
}
