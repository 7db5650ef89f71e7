import { View } from 'react-native';

/** An empty space. It is one point higher than `size`. */
export function Spacer({ size = 10 }: { size?: number }) {
  return <View style={{ left: 0, right: 0, height: 1, marginTop: size }} />;
}
