/**
 * A card with the selected item. A press opens the list of all items.
 */
import { type ReactNode, useContext, useState } from 'react';
import { type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';
import { Card, Icon } from '#/ui/kit';
import { CloseFields } from '#/ui/kit/form-field/close-fields';

interface PickerCardProps {
  /** Opens the list. `undefined` if there is nothing else to choose. */
  onOpen?: (onClose: () => void) => void;
  testID?: string;
  children: ReactNode;
}

/**
 * `NothingToPick` has no press handler or chevron, so it fits where there is no item to show.
 */
export function PickerCard({ onOpen, testID, children }: PickerCardProps) {
  const [isOpen, setIsOpen] = useState(false);
  // Without `onOpen`, this stays `undefined`, so the card gets no press handler and no chevron.
  const open =
    onOpen &&
    (() => {
      // Set before `onOpen` runs: if the caller closes the list at once, the later `false` wins
      // and the chevron points down again. The chevron stays up until the caller runs the
      // callback.
      setIsOpen(true);
      onOpen(() => setIsOpen(false));
    });
  return (
    <Card onPress={open} style={[styles.card, useContext(CloseFields) === 'closest' && styles.low]} testID={testID}>
      <View style={styles.content}>{children}</View>
      {open ? (
        <Icon name={isOpen ? 'IconChevronUp' : 'IconChevronDown'} size={20} style={AppStyles.imgColorGrey} />
      ) : null}
    </Card>
  );
}

export function NothingToPick({ text, style }: { text: string; style?: StyleProp<ViewStyle> }) {
  return (
    <Card style={style}>
      <Text style={AppStyles.pbold}>{text}</Text>
    </Card>
  );
}

/**
 * `content` takes the width that the chevron leaves, and may become narrower than its text.
 */
const styles = StyleService.create({
  card: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  low: { paddingVertical: 10 },
  content: { flex: 1, minWidth: 0 },
});
