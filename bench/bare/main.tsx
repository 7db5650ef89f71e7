/**
 * The least that a page with this toolkit can be: the yardstick for the app's first screen.
 */
import { createRoot } from 'react-dom/client';
import { Text, TouchableOpacity, View } from 'react-native-web';

createRoot(document.getElementById('root') as HTMLElement).render(
  <View testID="first-screen">
    <Text>Hello</Text>
    <TouchableOpacity>
      <Text>Start</Text>
    </TouchableOpacity>
  </View>,
);
