/*
 * Shows the picker with three items, with one, and without any props. `Picker` keeps the
 * selection: `onSelect` stores the chosen item, and `selectedItem` hands it back.
 */
import { useState } from 'react';
import { Text } from 'react-native';
import { AppStyles } from '#/app/theme';
import { AccordionPicker } from '#/ui/kit';
import type { Examples } from '../show-examples';

const networks = ['XRP Ledger', 'XRP Ledger Testnet', 'Xahau'];

function Picker({ items }: { items: string[] }) {
  const [selected, setSelected] = useState(items[0]);
  return (
    <AccordionPicker
      items={items}
      keyExtractor={(name) => name}
      onSelect={setSelected}
      renderItem={(name) => <Text style={AppStyles.pbold}>{name}</Text>}
      selectedItem={selected}
    />
  );
}

export const examples: Examples = {
  'Three choices': () => <Picker items={networks} />,
  'One choice': () => <Picker items={networks.slice(0, 1)} />,
  // Even `items` is missing here, which differs from an empty list.
  None: () => <AccordionPicker />,
};
