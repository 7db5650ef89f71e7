/**
 * The smallest possible list of a thousand events. The events tab is compared with it.
 */
import { createRoot } from 'react-dom/client';
import { FlatList, Image, Text, View } from 'react-native-web';

/**
 * The row style and `getItemLayout` both use this height, so they must agree. A thousand rows make
 * 63,000 pixels, well above the 20,000 by which `scroll` recognizes a list.
 */
const height = 63;
const svg =
  '<svg xmlns="http://www.w3.org/2000/svg" width="40" height="40"><path fill="teal" d="M0 0h40v40H0z"/></svg>';
/**
 * The picture is part of the address itself, so no row waits for a request.
 */
const picture = { uri: `data:image/svg+xml,${encodeURIComponent(svg)}` };

const Row = ({ index }: { index: number }) => (
  <View style={{ flexDirection: 'row', alignItems: 'center', height }}>
    <Image source={picture} style={{ width: 45, height: 45 }} />
    <View style={{ flex: 1 }}>
      <Text numberOfLines={1}>{`Name ${index}`}</Text>
      <Text numberOfLines={1}>Payment sent</Text>
    </View>
    <Text numberOfLines={1}>{`${index}.5 XRP`}</Text>
  </View>
);

// Offsets are calculated, not measured: row 10 starts at 630 pixels.
createRoot(document.getElementById('root') as HTMLElement).render(
  <FlatList<number>
    data={Array.from({ length: 1000 }, (_, index) => index)}
    getItemLayout={(_, index) => ({ index, length: height, offset: index * height })}
    keyExtractor={String}
    renderItem={({ item }) => <Row index={item} />}
  />,
);
