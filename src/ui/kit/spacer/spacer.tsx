import { View } from 'react-native';

/** An empty strip; it takes one unit more than its size. */
export function Spacer({ size = 10 }: { size?: number }) {
  return <View style={{ left: 0, right: 0, height: 1, marginTop: size }} />;
}
