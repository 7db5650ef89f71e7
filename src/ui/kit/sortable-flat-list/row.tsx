import { createContext, memo, type ReactNode, useContext } from 'react';
import { View } from 'react-native';
import { TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';
import { styles } from './styles';

/** How a grip lifts the row that it stands in, and lets it down again. */
const Lift = createContext({ pickUp() {}, letGo() {} });

/** The place by which the mouse drags a row at once. A finger has to hold the row first: it may want to scroll. */
export function RowGrip({ children }: { children: ReactNode }) {
  const { pickUp, letGo } = useContext(Lift);
  return (
    <View
      aria-hidden
      onPointerDown={({ nativeEvent: { pointerType, button } }) => pointerType === 'mouse' && button === 0 && pickUp()}
      onPointerUp={letGo}
      style={styles.grip}
    >
      {children}
    </View>
  );
}

/** What a row needs of its list. */
export interface RowOwner<Item> {
  props: {
    sortable?: boolean;
    renderItem: (row: { item: Item; index: number }) => ReactNode;
    renderButton?: (row: { item: Item; index: number }) => ReactNode;
    onItemPress?: (item: Item) => void;
  };
  pickUp(index: number): void;
  letGo(): void;
  focusRow(index: number | undefined): void;
}

interface RowProps<Item> {
  item: Item;
  index: number;
  top: number;
  height: number;
  isHeld: boolean;
  /** No other row has been held since. */
  wasHeld: boolean;
  list: RowOwner<Item>;
  /** Changes with every drawing by the list's owner; between two of them a row moves, but keeps its content. */
  drawing: object;
}

function PlainRow<Item>({ item, index, top, height, isHeld, wasHeld, list }: RowProps<Item>) {
  const { sortable, renderItem, renderButton, onItemPress } = list.props;
  return (
    <View
      style={[
        styles.row,
        { height, transform: [{ translateY: top }] },
        sortable && !isHeld && styles.rowGliding,
        wasHeld && styles.rowOnTop,
        isHeld && styles.rowHeld,
      ]}
    >
      <TouchableDebounce
        activeOpacity={0.8}
        onBlur={() => list.focusRow(undefined)}
        onFocus={() => list.focusRow(index)}
        onLongPress={sortable ? () => list.pickUp(index) : undefined}
        onPress={onItemPress && (() => onItemPress(item))}
        onPressOut={() => list.letGo()}
        style={[styles.button, { height }]}
      >
        <Lift value={{ pickUp: () => list.pickUp(index), letGo: () => list.letGo() }}>
          {renderItem({ item, index })}
        </Lift>
      </TouchableDebounce>
      {renderButton?.({ item, index })}
    </View>
  );
}

export const Row = memo(PlainRow) as typeof PlainRow;
