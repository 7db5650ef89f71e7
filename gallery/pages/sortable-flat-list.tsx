/*
 * Shows a list of a thousand rows that can be put in another order, and a plain `FlatList` of the
 * same names to compare it with. `Tokens` owns the order, the sorting mode and the last pressed
 * name. The sortable list reports changes through callbacks and gets the new order back as its
 * data.
 */
import { useState } from 'react';
import { FlatList, Text, View } from 'react-native';
import { AppStyles, StyleService } from '#/app/theme';
import { Avatar, Button, Icon, RowGrip, SortableFlatList } from '#/ui/kit';
import type { Examples } from '../show-examples';

/**
 * Runs from "Token 0" to "Token 999". The names must stay unique, because `keyExtractor` uses them
 * as keys.
 */
const tokens = Array.from({ length: 1000 }, (_, index) => `Token ${index}`);

/**
 * The height of 60 must agree with the `itemHeight` that `Tokens` passes to the list. The grip is
 * drawn just while sorting is on.
 */
function Row({ name, sortable }: { name: string; sortable: boolean }) {
  return (
    <View style={[AppStyles.row, AppStyles.centerAligned, AppStyles.gapExtraSml, { height: 60 }]}>
      <Avatar source={StyleService.getImage('ImageUnknownTrustLine')} />
      <Text style={[AppStyles.p, AppStyles.flex1]}>{name}</Text>
      {sortable && (
        <RowGrip>
          <Icon name="IconReorderHandle" size={20} style={AppStyles.imgColorGrey} />
        </RowGrip>
      )}
    </View>
  );
}

function Tokens() {
  // Starts as the shared array that the plain list also reads. An order changed in place would
  // therefore show up there too, and React would see the same reference and might not redraw.
  const [order, setOrder] = useState(tokens);
  const [sortable, setSortable] = useState(false);
  const [chosen, setChosen] = useState('');
  return (
    <View style={{ height: 560, gap: 10 }}>
      <Button
        label={sortable ? 'Done' : 'Change the order'}
        light
        onPress={() => setSortable(!sortable)}
        roundedSmall
      />
      <Text style={AppStyles.subtext} testID="chosen">
        {chosen || 'Nothing chosen'}
      </Text>
      <SortableFlatList
        dataSource={order}
        itemHeight={60}
        keyExtractor={(name) => name}
        onDataChange={setOrder}
        onItemPress={setChosen}
        renderItem={({ item }) => <Row name={item} sortable={sortable} />}
        sortable={sortable}
        testID="tokens"
      />
    </View>
  );
}

export const examples: Examples = {
  'A thousand rows': Tokens,
  'A thousand plain rows, to compare': () => (
    <FlatList
      data={tokens}
      renderItem={({ item }) => <Text style={[AppStyles.p, { height: 60 }]}>{item}</Text>}
      style={{ height: 560 }}
      testID="plain"
    />
  ),
};
