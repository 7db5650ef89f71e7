/**
 * One of our own web pages inside the app. It is covered while it loads, and has a button to try again when it has
 * failed.
 */
import { type Ref, useRef, useState } from 'react';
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
  const [attempt, setAttempt] = useState(0);
  const hasFailed = failure !== undefined;
  /** `true` until the end of a failed attempt is told. */
  const isFailing = useRef(false);
  const [coverOpacity] = useState(() => new Animated.Value(1));

  const cover = () => {
    setIsLoading(true);
    coverOpacity.setValue(1);
    onLoadStart?.();
  };

  const fail: WebViewProps['onError'] = (event) => {
    isFailing.current = true;
    setFailure(event.nativeEvent.description);
    onError?.(event);
  };

  const end = () => {
    if (isFailing.current) onLoadEnd?.();
    else uncover();
    isFailing.current = false;
  };

  const uncover = () => {
    // The page may have come after the message that it is missing.
    setFailure(undefined);
    Animated.timing(coverOpacity, { toValue: 0, duration: FADE_MS, useNativeDriver: true }).start(({ finished }) => {
      // The page has moved on to another one, and is covered again.
      if (!finished) return;
      setIsLoading(false);
      onLoadEnd?.();
    });
  };

  const retry = () => {
    setFailure(undefined);
    setAttempt(attempt + 1);
  };

  return (
    <View style={[styles.container, !hasFailed && containerStyle]}>
      <WebView
        containerStyle={hasFailed && styles.late}
        key={attempt}
        onError={fail}
        onEscape={pressBackKey}
        onLoadEnd={end}
        onLoadStart={cover}
        {...props}
      />
      {isLoading && !hasFailed ? (
        <Animated.View style={[styles.cover, { opacity: coverOpacity }]}>
          <LoadingIndicator size="large" />
        </Animated.View>
      ) : null}
      {hasFailed ? (
        <View style={styles.failure}>
          <Text style={styles.failureTitle}>{errorMessage || 'Oops! Unable to load the URL'}</Text>
          <Spacer />
          <Text style={styles.failureDescription}>{failure || 'Unexpected error'}</Text>
          <Spacer size={40} />
          <Button
            icon="IconRefresh"
            iconSize={14}
            label={Localize.t('global.tryAgain')}
            onPress={retry}
            roundedSmall
            secondary
          />
        </View>
      ) : null}
    </View>
  );
}
