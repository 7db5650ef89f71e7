/**
 * The smallest possible page with the same UI toolkit. The app's first screen is compared with it.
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
