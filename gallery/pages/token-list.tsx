/*
 * Imitates a wallet's token screen: action buttons, a filter bar, a card for XRP and a list of
 * tokens. Just the token rows react here: a press stores the token's name, and the row with that
 * name is drawn as chosen. The buttons have no handlers, and the filter bar isn't connected to the
 * list.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { AddressText, AmountText, Button, Card, HorizontalLine, ListRow, RaisedButton, SearchBar } from '#/ui/kit';
import { address, Picture, poolBadge } from '../samples';
import type { Examples } from '../show-examples';

/**
 * The names serve as React keys, test IDs and the mark of the chosen row, so they must be unique.
 * The amounts are strings to keep their digits: as a number, 9999999999999999 would become
 * 10000000000000000. Very small, very large and very long entries test the layout.
 */
const tokens = [
  { name: 'USD', issuer: 'Marrowby.USD', color: '#2b9c67', value: '2480.5' },
  { name: 'GOLD / XRP', issuer: address, color: '#c8891a', value: '58.20417', isPool: true },
  { name: 'PLUM', issuer: 'Orvelle.PLUM', color: '#7b4fb5', value: '1200000.25' },
  { name: 'JPY', issuer: 'Tillmouth.JPY', color: '#b54560', value: '0.000000001' },
  {
    name: 'Certificates of the river company',
    issuer: 'A long name of an issuer',
    color: '#3666cc',
    value: '9999999999999999',
  },
];

/**
 * An issuer equal to the sample address is drawn as an address, and other issuers as plain text.
 * So "GOLD / XRP" gets an `AddressText`, the letter G in its picture and, because of `isPool`, the
 * pool badge. Tokens without `isPool` get no badge.
 */
function Tokens() {
  // No token has an empty name, so no row starts as chosen. Pressing the chosen row again doesn't
  // clear the choice.
  const [chosen, setChosen] = useState('');
  return (
    <View>
      <View style={[AppStyles.row, AppStyles.gapExtraSml]}>
        <RaisedButton containerStyle={AppStyles.flex1} icon="IconV2Send" label="Send" primary small />
        <RaisedButton containerStyle={AppStyles.flex1} icon="IconV2Swap" label="Swap" small />
        <RaisedButton containerStyle={AppStyles.flex1} icon="IconV2Request" label="Receive" small />
      </View>
      <View style={[AppStyles.row, AppStyles.centerAligned, AppStyles.paddingVerticalSml]}>
        <Text style={[AppStyles.h5, AppStyles.flex1]}>Tokens</Text>
        <Button icon="IconPlus" label="Add a token" light roundedSmall />
      </View>
      <SearchBar placeholder="Filter" />
      <Card style={AppStyles.marginVerticalSml}>
        <ListRow
          picture={<Picture color="#2a3a80" letter="X" size={35} />}
          style={{ paddingTop: 0 }}
          title="XRP"
          titleStyle={AppStyles.p}
        >
          <AmountText style={[AppStyles.h5, AppStyles.monoBold]} value="12480.529317" />
        </ListRow>
        <HorizontalLine height={1} />
        <View style={[AppStyles.row, AppStyles.centerAligned, AppStyles.gapExtraSml, { paddingTop: 10 }]}>
          <Text style={[AppStyles.subtext, AppStyles.colorGrey, AppStyles.flex1]}>Reserved</Text>
          <AmountText style={[AppStyles.subtext, AppStyles.monoBold, AppStyles.colorGrey]} value="2.4" />
        </View>
      </Card>
      {tokens.map(({ name, issuer, color, value, isPool }) => (
        <ListRow
          isChosen={name === chosen}
          key={name}
          onPress={() => setChosen(name)}
          picture={<Picture color={color} letter={name.slice(0, 1)} size={35} />}
          subtitle={issuer === address ? <AddressText>{issuer}</AddressText> : issuer}
          testID={name}
          title={name}
          titleEnd={isPool ? poolBadge : undefined}
        >
          <AmountText style={[AppStyles.p, AppStyles.monoBold]} testID={`${name} amount`} value={value} />
        </ListRow>
      ))}
    </View>
  );
}

export const examples: Examples = { 'A token list': Tokens };
