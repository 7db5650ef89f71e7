/**
 * A web page inside the app, kept apart from it: the frame has no origin of its own, and so neither storage nor a way to
 * the app, to its windows or to its history. Pages are written by strangers.
 */
import { Component, createRef, type RefObject, useLayoutEffect } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { greeting } from './bridge-script';
import { guardFocus } from './focus-guard';
import { MessageBudget } from './message-budget';
import { requestPage } from './relay';

export type WebViewProps = {
  source: { uri: string; headers?: Record<string, string> };
  userAgent?: string;
  /** For phones, whose web view draws a cover of its own. */
  startInLoadingState?: boolean;
  onLoadStart?: () => void;
  /** After a success as well as after a failure. */
  onLoadEnd?: (event: { nativeEvent: { loading: boolean } }) => void;
  onError?: (event: { nativeEvent: { description: string } }) => void;
  onMessage?: (event: { nativeEvent: { data: string } }) => void;
  style?: StyleProp<ViewStyle>;
  containerStyle?: StyleProp<ViewStyle>;
  testID?: string;
};

type State = { address?: string };

/** A document greets while it starts, but its greeting may arrive after the news that it has loaded. */
const greetingDelay = 500;

export class WebView extends Component<WebViewProps, State> {
  override state: State = {};

  private readonly frame = createRef<HTMLIFrameElement>();
  private request?: AbortController;
  /** To the current document. What is sent to an earlier one reaches nobody. */
  private port?: MessagePort;
  /** A page may speak. It goes on for a moment after it was told to go. */
  private isOpen = false;
  private hasGreeted = false;
  private readonly budget = new MessageBudget();
  private missingGreeting?: ReturnType<typeof setTimeout>;

  override componentDidMount() {
    window.addEventListener('message', this.handleGreeting);
    this.load();
  }

  override componentDidUpdate({ source, userAgent }: WebViewProps) {
    const isSame = JSON.stringify([source, userAgent]) === JSON.stringify([this.props.source, this.props.userAgent]);
    if (!isSame) this.load();
  }

  override componentWillUnmount() {
    window.removeEventListener('message', this.handleGreeting);
    this.leaveDocument();
  }

  /** Sends a text to the page. */
  postMessage(text: string): void {
    this.port?.postMessage(text);
  }

  /** Takes the focus out of the page. */
  endEditing(): void {
    this.frame.current?.blur();
    window.focus();
  }

  private leaveDocument(): void {
    this.request?.abort();
    clearTimeout(this.missingGreeting);
    this.missingGreeting = undefined;
    this.port?.close();
    this.port = undefined;
    this.isOpen = false;
    this.hasGreeted = false;
  }

  private async load(): Promise<void> {
    this.leaveDocument();
    const request = new AbortController();
    this.request = request;
    this.setState({ address: undefined });
    this.props.onLoadStart?.();
    try {
      const address = await requestPage({ ...this.props.source, userAgent: this.props.userAgent }, request.signal);
      if (request.signal.aborted) return;
      this.isOpen = true;
      this.setState({ address });
    } catch (error) {
      if (!request.signal.aborted) this.fail(error instanceof Error ? error.message : String(error));
    }
  }

  private fail(description: string): void {
    this.leaveDocument();
    this.setState({ address: undefined });
    this.props.onError?.({ nativeEvent: { description } });
    this.endLoad();
  }

  private endLoad(): void {
    this.hasGreeted = false;
    this.props.onLoadEnd?.({ nativeEvent: { loading: false } });
  }

  /** Whatever comes from the page is counted. Answers whether it may go on. */
  private hasRoom({ timeStamp }: MessageEvent, length?: number): boolean {
    const hasRoom = this.budget.spend(timeStamp, length);
    if (!hasRoom) this.fail('The page was closed, because it kept the app busy.');
    return hasRoom;
  }

  private handleGreeting = (event: MessageEvent): void => {
    const frame = this.frame.current?.contentWindow;
    if (!this.isOpen || !frame || event.source !== frame || !this.hasRoom(event)) return;
    const [port] = event.ports;
    if (!port || event.data !== greeting) return;
    const isFirst = this.port === undefined;
    this.port?.close();
    this.port = port;
    port.onmessage = (message) => {
      const text = typeof message.data === 'string' ? message.data : undefined;
      if (this.hasRoom(message, text?.length) && text !== undefined) {
        this.props.onMessage?.({ nativeEvent: { data: text } });
      }
    };
    // A link inside the page led to another one.
    if (!isFirst) this.props.onLoadStart?.();

    const hasLoaded = this.missingGreeting !== undefined;
    clearTimeout(this.missingGreeting);
    this.missingGreeting = undefined;
    this.hasGreeted = true;
    if (hasLoaded) this.endLoad();
  };

  private handleLoad = (): void => {
    if (this.hasGreeted) this.endLoad();
    else this.missingGreeting = setTimeout(this.end, greetingDelay);
  };

  private readonly end = () => this.fail('The page could not be loaded.');

  override render() {
    const { style, containerStyle, testID } = this.props;
    const { address } = this.state;
    return (
      <View style={[styles.container, containerStyle, style]} testID={testID}>
        {address && (
          <Frame key={address} address={address} frame={this.frame} onLoad={this.handleLoad} onThief={this.end} />
        )}
      </View>
    );
  }
}

/**
 * A page may do these by default, and each of them reaches out of its frame: a picture that floats above the app, and what is
 * still heard once something else covers the page.
 */
const policy = ['picture-in-picture', 'media-playback-while-not-visible', 'aria-notify']
  .map((feature) => `${feature} 'none'`)
  .join('; ');

type FrameProps = {
  address: string;
  frame: RefObject<HTMLIFrameElement | null>;
  onLoad: () => void;
  onThief: () => void;
};

function Frame({ address, frame, onLoad, onThief }: FrameProps) {
  useLayoutEffect(() => (frame.current ? guardFocus(frame.current, onThief) : undefined), [frame, onThief]);
  return (
    <iframe
      ref={frame}
      src={address}
      title="Web page"
      sandbox="allow-scripts allow-forms"
      allow={policy}
      referrerPolicy="no-referrer"
      onLoad={onLoad}
      style={{ width: '100%', height: '100%', border: 0 }}
    />
  );
}

const styles = StyleSheet.create({
  container: { flex: 1, overflow: 'hidden' },
});
