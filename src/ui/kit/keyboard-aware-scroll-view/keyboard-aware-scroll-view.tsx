/**
 * A scroll view that ends above the keyboard of the phone, and scrolls to the field in which people type. A sign below
 * it shows that there is more.
 */
import { createRef, type ReactNode } from 'react';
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
import { Closable } from '#/ui/kit/closable';
import { MoreBelow } from './more-below';

export interface KeyboardAwareScrollViewProps {
  style?: StyleProp<ViewStyle>;
  contentContainerStyle?: StyleProp<ViewStyle>;
  scrollEnabled?: boolean;
  /** `false` makes no room for the keyboard. */
  enabled?: boolean;
  /**
   * Returns the points to add to the usual distance between the field with the focus and the keyboard. `height` is that
   * of the field.
   */
  calculateExtraOffset?: (field: HostInstance, height: number) => number;
  onContentSizeChange?: (width: number, height: number) => void;
  /**
   * Called after each drawing as long as the content is higher than the view would be without the keyboard. A smaller
   * layout that it leads to is the first one that people see.
   */
  onOverflow?: () => void;
  testID?: string;
  children?: ReactNode;
}

interface State {
  /** The height of the part that the keyboard covers. */
  covered: number;
  /**
   * `true` if the content is higher than the view. There is then always room for the sign, even at the end, so that the
   * text never moves while people read it.
   */
  isLong: boolean;
  hasMore: boolean;
}

/** The same as in a scroll view. */
const frame = { flexGrow: 1, flexShrink: 1 } as const;

/** The height of a row. For less than that, there is no sign: people who see half a row know that the page goes on. */
const leastMore = AppSizes.scale(45);

export class KeyboardAwareScrollView extends Closable<KeyboardAwareScrollViewProps, State> {
  override state: State = { covered: 0, isLong: false, hasMore: false };
  /** Contains the content and the sign. */
  private readonly frame = createRef<View>();
  private readonly scrollView = createRef<ScrollView>();
  private field?: HostInstance;
  private offset = 0;
  private contentHeight = 0;
  private height = 0;
  /** The height including the sign, and including the part that the keyboard covers. */
  private fullHeight = 0;

  override componentDidMount(): void {
    this.untilClosed(
      Keyboard.addListener('keyboardDidShow', (event) => this.makeRoom(event)),
      Keyboard.addListener('keyboardDidHide', () => this.setState({ covered: 0 })),
    );
    this.tellOverflow();
  }

  override componentDidUpdate(): void {
    this.tellOverflow();
  }

  scrollTo(offset: number): void {
    this.scrollView.current?.scrollTo({ y: offset });
  }

  /** The height that the view leaves free for the keyboard. */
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
    this.tellOverflow();
    const isLong = this.contentHeight - this.fullHeight > leastMore;
    const hasMore = this.contentHeight - this.height - this.offset > leastMore;
    this.setState((state) => (state.isLong === isLong && state.hasMore === hasMore ? null : { isLong, hasMore }));
  };

  private tellOverflow(): void {
    const { onOverflow } = this.props;
    const [content, view] = [this.scrollView.current?.getNativeScrollRef(), this.frame.current];
    if (!onOverflow || !content || !view) return;
    // Both heights are rounded.
    if (content.scrollHeight > view.clientHeight + this.room + 1) onOverflow();
  }

  private readonly handleFocus = ({ target }: FocusEvent) => {
    // Switches get the focus, too, but can't be measured.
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
    const { enabled: _enabled, calculateExtraOffset: _offset, onOverflow: _overflow, style, ...props } = this.props;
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
          // The sign shows that there is more. A scroll bar would take room, and the content should be as wide as the
          // elements below the view.
          showsVerticalScrollIndicator={false}
        />
        {isLong && this.room === 0 ? (
          <MoreBelow isAtEnd={!hasMore} onPress={() => this.scrollTo(this.offset + 0.8 * this.height)} />
        ) : null}
      </View>
    );
  }
}
