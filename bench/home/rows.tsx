/**
 * The smallest possible list of the same tokens. The home screen is compared with it. The list appears after the sixth
 * digit, when a key has been derived: the app derives one from the passcode, and that is slow on purpose.
 */
import { createRoot } from 'react-dom/client';
import { FlatList, Image, Text, View } from 'react-native-web';
import { cipherFor } from '#/platform/modules/vault-cipher';
import { picture, tokens } from './tokens';

type Token = (typeof tokens)[number];

const height = 61;
const [tile, icon] = [39, 13].map((edge) => ({ width: edge, height: edge }));

const Row = ({ name, issuerName, balance }: Token) => (
  <View style={{ flexDirection: 'row', alignItems: 'center', height }}>
    <Image source={{ uri: picture }} style={tile} />
    <View style={{ flex: 1 }}>
      <Text numberOfLines={1}>{name}</Text>
      <Text numberOfLines={1}>{issuerName}</Text>
    </View>
    <Image source={{ uri: picture }} style={icon} />
    <Text numberOfLines={1} testID="amount">
      {balance}
    </Text>
  </View>
);

const List = () => (
  <FlatList<Token>
    data={tokens}
    getItemLayout={(_, index) => ({ index, length: height, offset: index * height })}
    keyExtractor={({ issuer }) => issuer}
    renderItem={({ item }) => <Row {...item} />}
  />
);

let digits = 0;
const root = createRoot(document.getElementById('root') as HTMLElement);
addEventListener('keydown', async () => {
  digits += 1;
  if (digits !== 6) return;
  await cipherFor('passcode').seal('name', 'content');
  root.render(<List />);
});
