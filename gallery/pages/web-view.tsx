import { View } from 'react-native';
import { WebLinks } from '#/base/endpoints';
import { settings } from '#/base/settings';
import { configureWebView } from '#/platform/web-view';
import { WebViewBrowser } from '#/ui/kit';
import type { Examples } from '../show-examples';

const address = new URLSearchParams(location.search);
configureWebView({ relayUrl: address.get('relay') ?? settings.webViewRelayUrl });

export const examples: Examples = {
  'A page': () => (
    <View style={{ height: 400 }}>
      <WebViewBrowser
        errorMessage="The terms can't be shown"
        source={{ uri: address.get('uri') ?? `${WebLinks.CreditsURL}/en` }}
      />
    </View>
  ),
};
