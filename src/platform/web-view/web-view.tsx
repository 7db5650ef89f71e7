/**
 * A web page inside the app. Strangers write these pages, so the page is isolated: its frame has no origin, and so it
 * has no storage and can't reach the app, its windows or its history.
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
  /** The name of the page for screen readers. Without it, they use the page's own title. */
  title?: string;
  /** Only for phones, whose web view draws its own cover while it loads. */
  startInLoadingState?: boolean;
  onLoadStart?: () => void;
  /** Called after a success and after a failure. A page that comes later than that ends once more, with success. */
  onLoadEnd?: (event: { nativeEvent: { loading: boolean } }) => void;
  onError?: (event: { nativeEvent: { description: string } }) => void;
  onMessage?: (event: { nativeEvent: { data: string } }) => void;
  /** Called when people press the Escape key in the page. */
  onEscape?: () => void;
  style?: StyleProp<ViewStyle>;
  containerStyle?: StyleProp<ViewStyle>;
  testID?: string;
};

/**
 * In milliseconds. A page sends its greeting while it starts, but the greeting may arrive after the frame's `load`
 * event.
 */
const greetingDelay = 500;
/** In milliseconds. After this time people see what the page has loaded, or that it doesn't answer. */
const patience = 20_000;
const missing = 'The page could not be loaded.';
/**
 * For a page that the relay has, but that never appeared in its frame. Extensions that block advertising can cause this.
 */
const blocked = `${missing} Your browser may block embedded pages.`;

const focusChanges = ['focus', 'blur'];
/**
 * In characters. A change of the focus counts like a message of this length, because it costs the app as much time.
 * People cause a few in a second at most.
 */
const focusLength = 100_000;

export class WebView extends Component<WebViewProps> {
  private readonly frame = createRef<HTMLIFrameElement>();
  private request?: AbortController;
  /** The connection to the current document. Earlier documents get no messages. */
  private port?: MessagePort;
  /**
   * The address of the open page. Without it, messages don't count: a page goes on running for a moment after it was
   * closed.
   */
  private address?: string;
  private hasGreeted = false;
  /**
   * The windows that a page can send messages to. In a wide window the app itself stands in a frame, and shares its
   * thread with the window around it.
   */
  private readonly windows = new Set([window, window.parent]);
  private readonly budget = new MessageBudget();
  private missingGreeting?: ReturnType<typeof setTimeout>;
  private waiting?: ReturnType<typeof setTimeout>;

  override componentDidMount() {
    for (const target of this.windows) {
      target.addEventListener('message', this.handleGreeting);
      for (const change of focusChanges) target.addEventListener(change, this.countFocus);
    }
    this.load();
  }

  override componentDidUpdate({ source, userAgent }: WebViewProps) {
    const isSame = JSON.stringify([source, userAgent]) === JSON.stringify([this.props.source, this.props.userAgent]);
    if (!isSame) this.load();
  }

  override componentWillUnmount() {
    for (const target of this.windows) {
      target.removeEventListener('message', this.handleGreeting);
      for (const change of focusChanges) target.removeEventListener(change, this.countFocus);
    }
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
    clearTimeout(this.waiting);
    clearTimeout(this.missingGreeting);
    this.missingGreeting = undefined;
    this.port?.close();
    this.port = undefined;
    this.address = undefined;
    this.hasGreeted = false;
  }

  private async load(): Promise<void> {
    this.leaveDocument();
    const request = new AbortController();
    this.request = request;
    this.forceUpdate();
    this.startLoad();
    try {
      const address = await requestPage({ ...this.props.source, userAgent: this.props.userAgent }, request.signal);
      if (request.signal.aborted) return;
      this.address = address;
      this.forceUpdate();
    } catch (error) {
      if (!request.signal.aborted) this.fail(error instanceof Error ? error.message : String(error));
    }
  }

  private startLoad(): void {
    clearTimeout(this.waiting);
    // A page with a connection to the app is there. Only some of its pictures may be missing, and they may still come.
    this.waiting = setTimeout(() => {
      if (!this.port) this.tellFailure(this.address ? blocked : missing);
      this.tellEnd();
    }, patience);
    this.props.onLoadStart?.();
  }

  private fail(description: string): void {
    this.leaveDocument();
    this.forceUpdate();
    this.tellFailure(description);
    this.endLoad();
  }

  private tellFailure(description: string): void {
    this.props.onError?.({ nativeEvent: { description } });
  }

  private endLoad(): void {
    clearTimeout(this.waiting);
    this.hasGreeted = false;
    this.tellEnd();
  }

  private tellEnd(): void {
    this.props.onLoadEnd?.({ nativeEvent: { loading: false } });
  }

  /** Counts everything that comes from the page. When it is too much, closes the page and returns `false`. */
  private count(length?: number): boolean {
    const hasRoom = this.budget.spend(performance.now(), length);
    if (!hasRoom) this.fail('The page was closed, because it kept the app busy.');
    return hasRoom;
  }

  /** Counts changes of the focus, because a page can cause them without end. */
  private readonly countFocus = (): void => {
    if (this.address) this.count(focusLength);
  };

  private handleGreeting = (event: MessageEvent): void => {
    const frame = this.frame.current?.contentWindow;
    // Frames inside the page can send messages here, too, and these count as messages of the page.
    if (!this.address || !frame || event.source === window || !this.count()) return;
    const [port] = event.ports;
    if (event.source !== frame || !port || event.data !== greeting) return;
    const isFirst = this.port === undefined;
    this.port?.close();
    this.port = port;
    port.onmessage = ({ data }) => {
      const text = typeof data === 'string' ? data : undefined;
      if (!this.count(text?.length)) return;
      if (text !== undefined) this.props.onMessage?.({ nativeEvent: { data: text } });
      else if (Array.isArray(data)) this.repeatPress(data);
      // This message means the Escape key. A page can send it at any time, so it doesn't count while something covers
      // the page.
      else if (data === null && !this.frame.current?.closest('[inert]')) this.props.onEscape?.();
    };
    // A second greeting comes from a new document: people have followed a link in the page.
    if (!isFirst) this.startLoad();

    const hasLoaded = this.missingGreeting !== undefined;
    clearTimeout(this.missingGreeting);
    this.missingGreeting = undefined;
    this.hasGreeted = true;
    if (hasLoaded) this.endLoad();
  };

  /**
   * Lets the app know where people have pressed in the page, as if the page were a part of the app. A page can report a
   * press at any time and place, so it only counts where people see the page.
   */
  private repeatPress([left, top]: unknown[]): void {
    const frame = this.frame.current;
    if (!frame || !Number.isFinite(left) || !Number.isFinite(top)) return;
    const { x, y } = frame.getBoundingClientRect();
    const [clientX, clientY] = [x + Number(left), y + Number(top)];
    if (document.elementFromPoint(clientX, clientY) !== frame) return;
    for (const type of ['pointerdown', 'pointerup']) {
      frame.dispatchEvent(new PointerEvent(type, { bubbles: true, clientX, clientY }));
    }
  }

  private handleLoad = (): void => {
    if (this.hasGreeted) this.endLoad();
    else this.missingGreeting = setTimeout(() => this.fail(this.port ? missing : blocked), greetingDelay);
  };

  private readonly end = () => this.fail(missing);

  override render() {
    const { style, containerStyle, testID, title } = this.props;
    const { address } = this;
    return (
      <View style={[styles.container, containerStyle, style]} testID={testID}>
        {address && (
          <Frame
            key={address}
            address={address}
            title={title}
            frame={this.frame}
            onLoad={this.handleLoad}
            onThief={this.end}
          />
        )}
      </View>
    );
  }
}

/**
 * Features that a page may use by default, and that work outside its frame: a picture that floats above the app, and
 * sounds or screen reader texts that go on when something else covers the page.
 */
const policy = ['picture-in-picture', 'media-playback-while-not-visible', 'aria-notify']
  .map((feature) => `${feature} 'none'`)
  .join('; ');

type FrameProps = {
  address: string;
  title?: string;
  frame: RefObject<HTMLIFrameElement | null>;
  onLoad: () => void;
  onThief: () => void;
};

function Frame({ address, title, frame, onLoad, onThief }: FrameProps) {
  useLayoutEffect(() => (frame.current ? guardFocus(frame.current, onThief) : undefined), [frame, onThief]);
  return (
    <iframe
      ref={frame}
      src={address}
      title={title}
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
