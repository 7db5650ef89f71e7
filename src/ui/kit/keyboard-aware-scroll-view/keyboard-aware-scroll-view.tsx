/**
 * A scroll view that ends above the on-screen keyboard and shows the focused field there. It tells when there is more below.
 */
import { Component, createRef, type ReactNode } from 'react';
import {
  type FocusEvent,
  type HostInstance,
  Keyboard,
  type KeyboardEvent,
  ScrollView,
  type StyleProp,
  View,
  type ViewStyle,
} from 'react-native';
import { AppSizes } from '#/app/theme';
import { isField } from '#/platform/key-presses';
import { MoreBelow } from './more-below';

export interface KeyboardAwareScrollViewProps {
  style?: StyleProp<ViewStyle>;
  contentContainerStyle?: StyleProp<ViewStyle>;
  scrollEnabled?: boolean;
  /** Whether to make room for the keyboard. */
  enabled?: boolean;
  /** Takes the focused field and its height; gives what to add to the distance between field and keyboard. */
  calculateExtraOffset?: (field: HostInstance, height: number) => number;
  onContentSizeChange?: (width: number, height: number) => void;
  testID?: string;
  children?: ReactNode;
}

interface State {
  /** How much of the view's full height lies behind the keyboard. */
  covered: number;
  /** Whether there is a sign below, for as long as the content is that high: it must not move what is read. */
  isLong: boolean;
  hasMore: boolean;
}

/** As a scroll view has it. */
const frame = { flexGrow: 1, flexShrink: 1 } as const;

/** A row. Less isn't worth a sign: who sees half a row knows that it goes on. */
const leastMore = AppSizes.scale(45);

export class KeyboardAwareScrollView extends Component<KeyboardAwareScrollViewProps, State> {
  override state: State = { covered: 0, isLong: false, hasMore: false };
  /** Around the content and the sign. */
  private readonly frame = createRef<View>();
  private readonly scrollView = createRef<ScrollView>();
  private field?: HostInstance;
  private offset = 0;
  private contentHeight = 0;
  private height = 0;
  /** With the sign, and with what the keyboard covers. */
  private fullHeight = 0;
  private stopListening = () => {};

  override componentDidMount(): void {
    const shown = Keyboard.addListener('keyboardDidShow', (event) => this.makeRoom(event));
    const hidden = Keyboard.addListener('keyboardDidHide', () => this.setState({ covered: 0 }));
    this.stopListening = () => {
      shown.remove();
      hidden.remove();
    };
  }

  override componentWillUnmount(): void {
    this.stopListening();
  }

  scrollTo(offset: number): void {
    this.scrollView.current?.scrollTo({ y: offset });
  }

  /** What the view leaves to the keyboard. */
  private get room(): number {
    return this.props.enabled === false ? 0 : this.state.covered;
  }

  private makeRoom({ endCoordinates }: KeyboardEvent): void {
    this.frame.current?.measureInWindow((_x, top, _width, height) => {
      const bottom = top + height + this.room;
      this.setState({ covered: Math.max(bottom - endCoordinates.screenY, 0) }, () => this.showField());
    });
  }

  private readonly lookBelow = (): void => {
    const isLong = this.contentHeight - this.fullHeight > leastMore;
    const hasMore = this.contentHeight - this.height - this.offset > leastMore;
    this.setState((state) => (state.isLong === isLong && state.hasMore === hasMore ? null : { isLong, hasMore }));
  };

  private readonly handleFocus = ({ target }: FocusEvent) => {
    // Switches get it too, and can't be measured.
    if (!isField(target as unknown as Element)) return;
    this.field = target;
    this.showField();
  };

  private showField(): void {
    const { field } = this;
    if (this.room === 0) return;
    this.scrollView.current?.getNativeScrollRef()?.measureInWindow((_x, top, _width, height) => {
      field?.measureInWindow((_fieldX, fieldTop, _fieldWidth, fieldHeight) => {
        const distance = AppSizes.extraKeyBoardPadding + (this.props.calculateExtraOffset?.(field, fieldHeight) ?? 0);
        const hidden = fieldTop + fieldHeight + distance - (top + height);
        if (hidden > 0) this.scrollTo(this.offset + hidden);
      });
    });
  }

  override render() {
    const { enabled: _enabled, calculateExtraOffset: _offset, style, ...props } = this.props;
    const { isLong, hasMore } = this.state;
    return (
      <View
        onLayout={({ nativeEvent }) => {
          this.fullHeight = nativeEvent.layout.height + this.room;
          this.lookBelow();
        }}
        ref={this.frame}
        style={[frame, style, { marginBottom: this.room }]}
      >
        <ScrollView
          keyboardShouldPersistTaps="handled"
          {...props}
          onContentSizeChange={(width, height) => {
            this.contentHeight = height;
            this.lookBelow();
            props.onContentSizeChange?.(width, height);
          }}
          onFocus={this.handleFocus}
          onLayout={({ nativeEvent }) => {
            this.height = nativeEvent.layout.height;
            this.lookBelow();
          }}
          onScroll={({ nativeEvent }) => {
            this.offset = nativeEvent.contentOffset.y;
            this.lookBelow();
          }}
          ref={this.scrollView}
          scrollEventThrottle={16}
          // The sign tells that there is more. A bar would take room, and what stands below ends on the same line.
          showsVerticalScrollIndicator={false}
        />
        {isLong && this.room === 0 ? (
          <MoreBelow isAtEnd={!hasMore} onPress={() => this.scrollTo(this.offset + 0.8 * this.height)} />
        ) : null}
      </View>
    );
  }
}
