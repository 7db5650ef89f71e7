import { View } from 'react-native';
import { configureWebView } from '#/platform/web-view';
import { WebViewBrowser } from '#/ui/kit';
import type { Examples } from '../show-examples';

const address = new URLSearchParams(location.search);
configureWebView({ relayUrl: address.get('relay') ?? 'http://127.0.0.1:5999/' });

export const examples: Examples = {
  'A page': () => (
    <View style={{ height: 400 }}>
      <WebViewBrowser
        errorMessage="The terms can't be shown"
        source={{ uri: address.get('uri') ?? 'https://kelvo.app' }}
      />
    </View>
  ),
};
