/**
 * Text that breaks, shrinks and is cut as on a phone.
 */
import { Children, type ReactNode, type Ref, useLayoutEffect, useRef } from 'react';
import type { TextProps, TextStyle } from 'react-native';
import { Text as WebText } from 'react-native-web';
import { statedLineHeight } from '#/platform/fonts';
import { nameByHeading } from '#/platform/headings';
import { cutMiddle, shrinkToFit } from './fit-text';
import { StyleSheet } from './style-sheet';
import { useElement } from './use-element';

type Props = TextProps & { ref?: Ref<unknown> };

/**
 * A browser lets a word that is longer than its line, such as an address, widen whatever centres it, so that both ends are
 * lost. Shorter words keep their width: a label isn't broken to make room for its neighbour.
 */
const longWord = /\S{15}/;

/**
 * Letters and marks that run from right to left. Firefox lets the blanks after them hang out of a line that ends there, on
 * the wrong side, and pushes the line's first letters out as well.
 */
const leftward =
  /[\u0590-\u08ff\u200f\u202b\u202e\u2067\ufb1d-\ufdff\ufe70-\ufefe\u{10800}-\u{10fff}\u{1e800}-\u{1efff}]/u;

function textOf(children: ReactNode): string {
  if (typeof children === 'string') return children;
  return Children.toArray(children)
    .filter((child) => typeof child === 'string' || typeof child === 'number')
    .join('');
}

/** Fits the text after each drawing and each change of its room. */
function FittedText({
  fitInto,
  numberOfLines = 1,
  ref,
  ...props
}: Props & { fitInto: (element: HTMLElement) => void }) {
  const [element, elementRef] = useElement(ref);
  const latestFit = useRef(fitInto);

  useLayoutEffect(() => {
    latestFit.current = fitInto;
    if (element.current) fitInto(element.current);
  });

  useLayoutEffect(() => {
    const node = element.current;
    if (!node) return;
    // In the next frame: a change of size inside the observer's own call counts as an error of the page.
    const fitSoon = () => requestAnimationFrame(() => latestFit.current(node));
    const observer = new ResizeObserver(fitSoon);
    observer.observe(node);
    // Letters that arrive late have other widths.
    document.fonts.addEventListener('loadingdone', fitSoon);
    return () => {
      observer.disconnect();
      document.fonts.removeEventListener('loadingdone', fitSoon);
    };
  }, [element]);

  return <WebText {...props} {...elementRef} numberOfLines={numberOfLines} />;
}

/** What a browser offers beyond a phone's styles. */
function wrapping({ children, style, numberOfLines }: Props) {
  const isCentred = StyleSheet.flatten(style)?.textAlign === 'center' && numberOfLines !== 1;
  const text = textOf(children);
  return {
    ...(longWord.test(text) && { overflowWrap: 'anywhere' }),
    ...(numberOfLines !== 1 && leftward.test(text) && { whiteSpace: 'break-spaces' }),
    // Or a last word would stand alone.
    ...(isCentred && { textWrap: 'balance' }),
  } as TextStyle;
}

/**
 * Letters reach below their line, and an Arabic one without its dots is another. So texts are cut a little further down: of
 * several lines less, or the next one would show.
 */
const cuts = {
  line: { overflow: 'clip', overflowClipMargin: '0.3em', minWidth: 0 } as object,
  lines: { overflowClipMargin: '0.12em' } as object,
};

/** Below the text's own style. */
function withLines({ style, adjustsFontSizeToFit, numberOfLines = adjustsFontSizeToFit ? 1 : 0 }: Props) {
  const lineHeight = statedLineHeight(StyleSheet.flatten(style)?.fontFamily);
  // As a number it would be one of points.
  const stated = lineHeight ? ({ lineHeight: `${lineHeight}` } as object) : undefined;
  const cut = numberOfLines === 1 ? cuts.line : cuts.lines;
  return [numberOfLines > 0 && cut, stated, style];
}

function PlainText(given: Props) {
  const { adjustsFontSizeToFit, minimumFontScale, ...props } = { ...given, style: withLines(given) };
  if (adjustsFontSizeToFit) {
    return <FittedText {...props} fitInto={(element) => shrinkToFit(element, minimumFontScale)} />;
  }
  const { children, ellipsizeMode, numberOfLines } = props;
  if (ellipsizeMode === 'middle' && numberOfLines === 1 && typeof children === 'string') {
    return <FittedText {...props} fitInto={(element) => cutMiddle(element, children)} />;
  }
  return <WebText {...(props as TextProps)} style={[wrapping(props), props.style]} />;
}

function Heading({ ref, ...props }: Props) {
  const [element, elementRef] = useElement(ref);
  useLayoutEffect(() => (element.current ? nameByHeading(element.current) : undefined), [element]);
  return <PlainText {...props} {...elementRef} />;
}

export function Text(props: Props) {
  return props.accessibilityRole === 'header' ? <Heading {...props} /> : <PlainText {...props} />;
}
