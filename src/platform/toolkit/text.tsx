/**
 * Text that can shrink until it fits on its line.
 */
import { type Ref, useLayoutEffect } from 'react';
import type { TextProps } from 'react-native';
import { Text as WebText } from 'react-native-web';
import { StyleSheet } from './style-sheet';
import { useElement } from './use-element';

type Props = TextProps & { ref?: Ref<unknown> };

/** The smallest size that stays readable, as a share of the full one. */
const leastScale = 0.5;

/** Measures at the full size, so that a text grows again when it gets shorter. */
function shrinkToFit(element: HTMLElement, fullSize: number, scale: number): void {
  element.style.fontSize = `${fullSize}px`;
  const [room, need] = [element.clientWidth, element.scrollWidth];
  if (need <= room || room === 0) return;
  // Rounded down, or the last letter may still be cut.
  const size = Math.floor((10 * fullSize * room) / need) / 10;
  element.style.fontSize = `${Math.max(size, fullSize * scale)}px`;
}

function ShrinkingText({ minimumFontScale = leastScale, numberOfLines = 1, ref, ...props }: Props) {
  const [element, elementRef] = useElement(ref);
  const { fontSize = 14 } = StyleSheet.flatten(props.style) ?? {};

  useLayoutEffect(() => {
    if (element.current) shrinkToFit(element.current, fontSize, minimumFontScale);
  });

  useLayoutEffect(() => {
    const node = element.current;
    if (!node) return;
    // In the next frame: a change of size inside the observer's own call counts as an error of the page.
    const observer = new ResizeObserver(() =>
      requestAnimationFrame(() => shrinkToFit(node, fontSize, minimumFontScale)),
    );
    observer.observe(node);
    return () => observer.disconnect();
  }, [element, fontSize, minimumFontScale]);

  return <WebText {...props} {...elementRef} numberOfLines={numberOfLines} />;
}

export function Text({ adjustsFontSizeToFit, ...props }: Props) {
  return adjustsFontSizeToFit ? <ShrinkingText {...props} /> : <WebText {...(props as TextProps)} />;
}
