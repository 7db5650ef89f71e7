import { createContext, memo, type ReactNode, useContext } from 'react';
import { View } from 'react-native';
import { leaveFocus, TouchableDebounce } from '#/ui/kit/touchable-debounce/touchable-debounce';
import type { SortableFlatList } from './sortable-flat-list';
import { styles } from './styles';

/** The functions with which a grip picks up its row and lets it go. */
const Lift = createContext({ pickUp() {}, letGo() {} });

/**
 * The part of a row by which the mouse can drag it at once. With a finger, people have to hold the row first, because
 * they may want to scroll. The row doesn't get the focus, because the next arrow keys are meant for the page.
 */
export function RowGrip({ children }: { children: ReactNode }) {
  const { pickUp, letGo } = useContext(Lift);
  return (
    <View
      {...leaveFocus}
      aria-hidden
      onPointerDown={({ nativeEvent: { pointerType, button } }) => pointerType === 'mouse' && button === 0 && pickUp()}
      onPointerUp={letGo}
      style={styles.grip}
    >
      {children}
    </View>
  );
}

interface RowProps<Item> {
  item: Item;
  index: number;
  top: number;
  height: number;
  isHeld: boolean;
  /** `true` for the row that was held last. */
  wasHeld: boolean;
  list: SortableFlatList<Item>;
  /** A new object each time that the list's owner is drawn. It makes all rows draw their content again. */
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

export const SortableRow = memo(PlainRow) as typeof PlainRow;
