/**
 * Refreshes a list when people pull it down with a finger or a wheel. Use it as the `refreshControl` of a list or
 * scroll view. For the keyboard, there is a hidden button that the Tab key reaches.
 */
import { useEffect, useRef, useState } from 'react';
import { ActivityIndicator, Pressable, Text, View } from 'react-native-web';

type RefreshControlProps = {
  refreshing: boolean;
  /** Without it, the control only shows that the list is loading. */
  onRefresh?: () => void;
  tintColor?: string;
};

const label = 'Refresh';

/** How far people have to pull, in pixels. */
const pullDistance = 80;
const wheelDistance = 200;
/** A pause of this many milliseconds ends a turn of the wheel. */
const wheelPause = 300;
const openHeight = 56;

type Pull = { onPull: (distance: number) => void; onRelease: (distance: number) => void };

function watchFinger(list: HTMLElement, { onPull, onRelease }: Pull): () => void {
  let start: Touch | undefined;
  let distance = 0;

  const begin = ({ touches }: TouchEvent) => {
    start = touches.length === 1 && list.scrollTop <= 0 ? touches[0] : undefined;
    distance = 0;
  };
  const move = (event: TouchEvent) => {
    const touch = event.touches[0];
    if (!start || !touch) return;
    const [right, down] = [touch.clientX - start.clientX, touch.clientY - start.clientY];
    // Another control has used the event, for example because a row is being dragged.
    const isOthers = event.defaultPrevented || (distance === 0 && down <= Math.abs(right));
    if (isOthers) return end();
    if (event.cancelable) event.preventDefault();
    // Ends the press on the touched row as soon as the list moves.
    if (distance === 0) list.dispatchEvent(new Event('scroll'));
    distance = Math.max(down, 0);
    onPull(distance);
  };
  const end = () => {
    start = undefined;
    if (distance > 0) onRelease(distance);
    distance = 0;
  };

  list.addEventListener('touchstart', begin, { passive: true });
  list.addEventListener('touchmove', move, { passive: false });
  list.addEventListener('touchend', end);
  list.addEventListener('touchcancel', end);
  return () => {
    list.removeEventListener('touchstart', begin);
    list.removeEventListener('touchmove', move);
    list.removeEventListener('touchend', end);
    list.removeEventListener('touchcancel', end);
  };
}

function watchWheel(list: HTMLElement, onRefresh: () => void): () => void {
  let [distance, last] = [0, 0];
  let startedAtTop = false;

  const turn = (event: WheelEvent) => {
    // A turn of the wheel that has scrolled the list to its top must not refresh it, too.
    if (event.timeStamp - last > wheelPause) [distance, startedAtTop] = [0, list.scrollTop <= 0];
    last = event.timeStamp;
    const before = distance;
    distance = Math.max(distance - event.deltaY, 0);
    if (startedAtTop && before <= wheelDistance && distance > wheelDistance) onRefresh();
  };

  list.addEventListener('wheel', turn, { passive: true });
  return () => list.removeEventListener('wheel', turn);
}

export function RefreshControl({ refreshing, onRefresh, tintColor }: RefreshControlProps) {
  const frame = useRef<HTMLElement>(null);
  const [pulled, setPulled] = useState(0);
  const [hasFocus, setHasFocus] = useState(false);
  const canRefresh = !refreshing && onRefresh !== undefined;

  const latestRefresh = useRef(onRefresh);
  latestRefresh.current = onRefresh;

  useEffect(() => {
    const list = frame.current?.parentElement;
    if (!list || !canRefresh) return;
    const refresh = () => latestRefresh.current?.();
    const release = (distance: number) => {
      setPulled(0);
      if (distance > pullDistance) refresh();
    };
    const stopFinger = watchFinger(list, { onPull: setPulled, onRelease: release });
    const stopWheel = watchWheel(list, refresh);
    return () => {
      stopFinger();
      stopWheel();
      setPulled(0);
    };
  }, [canRefresh]);

  const share = Math.min(pulled / pullDistance, 1);
  const height = refreshing ? openHeight : Math.min(pulled, 2 * pullDistance) * 0.6;
  const transition = pulled > 0 ? {} : { transitionProperty: 'height', transitionDuration: '200ms' };

  return (
    <View {...({ ref: frame } as object)} style={[styles.frame, { height }, transition as object]}>
      {(refreshing || pulled > 0) && (
        <View style={refreshing ? null : { opacity: share, transform: [{ rotate: `${2 * pulled}deg` }] }}>
          <ActivityIndicator animating={refreshing} hidesWhenStopped={false} color={tintColor} size={24} />
        </View>
      )}
      {/* The button keeps the focus while the list refreshes. */}
      {onRefresh && (
        <Pressable
          role="button"
          aria-label={label}
          onPress={refreshing ? undefined : onRefresh}
          onFocus={() => setHasFocus(true)}
          onBlur={() => setHasFocus(false)}
          style={[styles.button, (refreshing || !hasFocus) && styles.hidden]}
        >
          <Text style={styles.label}>{label}</Text>
        </Pressable>
      )}
    </View>
  );
}

const styles = {
  frame: { alignItems: 'center', justifyContent: 'center', flexShrink: 0, zIndex: 1 },
  button: {
    position: 'absolute',
    top: 8,
    paddingVertical: 8,
    paddingHorizontal: 16,
    borderRadius: 8,
    backgroundColor: 'var(--blue)',
  },
  hidden: { opacity: 0, pointerEvents: 'none' },
  label: { color: '#fff' },
} as const;
