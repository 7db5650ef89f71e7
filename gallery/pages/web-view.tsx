/*
 * Shows a web page in the app's browser view and counts how often loading has ended. The query of
 * the gallery's own address can replace both the page and the relay.
 */
import { useState } from 'react';
import { Text, View } from 'react-native';
import { AppStyles } from '#/app/theme';
import { WebLinks } from '#/base/endpoints';
import { settings } from '#/base/settings';
import { configureWebView } from '#/platform/web-view';
import { WebViewBrowser } from '#/ui/kit';
import type { Examples } from '../show-examples';

const address = new URLSearchParams(location.search);
// Runs on import, so the relay is set before `APage` draws its browser. Without a `relay`
// parameter, `get` returns null and the setting applies.
configureWebView({ relayUrl: address.get('relay') ?? settings.webViewRelayUrl });

function APage() {
  const [loads, setLoads] = useState(0);
  return (
    <View style={{ height: 400 }}>
      <WebViewBrowser
        errorMessage="The terms can't be shown"
        onLoadEnd={() => setLoads((count) => count + 1)}
        source={{ uri: address.get('uri') ?? `${WebLinks.CreditsURL}/en` }}
      />
      <Text style={AppStyles.subtext} testID="report">{`Tried ${loads}`}</Text>
    </View>
  );
}

export const examples: Examples = { 'A page': APage };
