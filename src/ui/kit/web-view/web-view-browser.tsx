/**
 * One of our own web pages inside the app. It is covered while it loads, and has a button to try again when it has
 * failed.
 */
import { type Ref, useState } from 'react';
import { Animated, type StyleProp, Text, View, type ViewStyle } from 'react-native';
import { Localize } from '#/base/localize';
import { pressBackKey } from '#/platform/navigation/back';
import { WebView, type WebViewProps } from '#/platform/web-view';
import { Button } from '#/ui/kit/button/button';
import { LoadingIndicator } from '#/ui/kit/loading-indicator/loading-indicator';
import { Spacer } from '#/ui/kit/spacer/spacer';
import { styles } from './styles';

export interface WebViewBrowserProps extends Omit<WebViewProps, 'onLoadEnd'> {
  errorMessage?: string;
  containerStyle?: StyleProp<ViewStyle>;
  /** Called when people can see the page, or its error. */
  onLoadEnd?: () => void;
  ref?: Ref<WebView>;
}

const FADE_MS = 300;

export function WebViewBrowser({
  errorMessage,
  containerStyle,
  onLoadStart,
  onLoadEnd,
  onError,
  ...props
}: WebViewBrowserProps) {
  const [isLoading, setIsLoading] = useState(false);
  const [failure, setFailure] = useState<string>();
  const [coverOpacity] = useState(() => new Animated.Value(1));

  if (failure !== undefined) {
    return (
      <View key="failure" style={styles.failure}>
        <Text style={styles.failureTitle}>{errorMessage || 'Oops! Unable to load the URL'}</Text>
        <Spacer />
        <Text style={styles.failureDescription}>{failure || 'Unexpected error'}</Text>
        <Spacer size={40} />
        <Button
          icon="IconRefresh"
          iconSize={14}
          label={Localize.t('global.tryAgain')}
          onPress={() => setFailure(undefined)}
          roundedSmall
          secondary
        />
      </View>
    );
  }

  const cover = () => {
    setIsLoading(true);
    coverOpacity.setValue(1);
    onLoadStart?.();
  };

  const fail: WebViewProps['onError'] = (event) => {
    setFailure(event.nativeEvent.description);
    onError?.(event);
    // The cover disappears at once and never fades out, so `uncover` doesn't call this.
    onLoadEnd?.();
  };

  const uncover = () => {
    Animated.timing(coverOpacity, { toValue: 0, duration: FADE_MS, useNativeDriver: true }).start(({ finished }) => {
      // The page has moved on to another one, and is covered again.
      if (!finished) return;
      setIsLoading(false);
      onLoadEnd?.();
    });
  };

  return (
    <View style={[styles.container, containerStyle]}>
      <WebView onError={fail} onEscape={pressBackKey} onLoadEnd={uncover} onLoadStart={cover} {...props} />
      {isLoading ? (
        <Animated.View style={[styles.cover, { opacity: coverOpacity }]}>
          <LoadingIndicator size="large" />
        </Animated.View>
      ) : null}
    </View>
  );
}
