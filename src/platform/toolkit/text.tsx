/**
 * Text that wraps, shrinks and is cut off as on a phone.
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
 * Matches a word that may be longer than its line, such as an address. In a browser, such a word widens a centred
 * element, so that people can't see either end. Shorter words are never broken, so that a label doesn't break to make
 * room for its neighbour.
 */
const longWord = /\S{15}/;

/**
 * Matches letters and marks that are written from right to left. If a line ends with them, Firefox puts the spaces
 * after them outside the line, on the wrong side, and also pushes the first letters out of the line.
 */
const leftward =
  /[\u0590-\u08ff\u200f\u202b\u202e\u2067\ufb1d-\ufdff\ufe70-\ufefe\u{10800}-\u{10fff}\u{1e800}-\u{1efff}]/u;

function textOf(children: ReactNode): string {
  if (typeof children === 'string') return children;
  return Children.toArray(children)
    .filter((child) => typeof child === 'string' || typeof child === 'number')
    .join('');
}

/** Text that is fitted into its element after each drawing, and whenever the size of the element changes. */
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
    // Waits for the next frame, because a size that changes inside the observer's own call counts as an error of the
    // page.
    const fitSoon = () => requestAnimationFrame(() => latestFit.current(node));
    const observer = new ResizeObserver(fitSoon);
    observer.observe(node);
    // A font that arrives late has letters of other widths.
    document.fonts.addEventListener('loadingdone', fitSoon);
    return () => {
      observer.disconnect();
      document.fonts.removeEventListener('loadingdone', fitSoon);
    };
  }, [element]);

  return <WebText {...props} {...elementRef} numberOfLines={numberOfLines} />;
}

/** What a browser offers beyond a phone's styles. */
function wrapping({ children, style, adjustsFontSizeToFit, numberOfLines = adjustsFontSizeToFit ? 1 : 0 }: Props) {
  const isCentred = StyleSheet.flatten(style)?.textAlign === 'center' && numberOfLines !== 1;
  const text = textOf(children);
  return {
    ...(longWord.test(text) && { overflowWrap: 'anywhere' }),
    // A text that can shrink does so before a word is broken.
    ...(adjustsFontSizeToFit && { overflowWrap: 'normal' }),
    ...(numberOfLines !== 1 && leftward.test(text) && { whiteSpace: 'break-spaces' }),
    // Otherwise the last word could be alone in its line.
    ...(isCentred && { textWrap: 'balance' }),
  } as TextStyle;
}

/**
 * Cuts off text a little below its line. Letters reach below the line, and an Arabic letter without its dots is another
 * letter. With several lines, it cuts off a little earlier, because the next line would show.
 */
const cuts = {
  line: { overflow: 'clip', overflowClipMargin: '0.3em', minWidth: 0 } as object,
  lines: { overflowClipMargin: '0.12em' } as object,
};

/** Adds the height of the lines and their cut. The style of the text itself wins over both. */
function withLines({ style, adjustsFontSizeToFit, numberOfLines = adjustsFontSizeToFit ? 1 : 0 }: Props) {
  const lineHeight = statedLineHeight(StyleSheet.flatten(style)?.fontFamily);
  // As a number, it would mean a height in points.
  const stated = lineHeight ? ({ lineHeight: `${lineHeight}` } as object) : undefined;
  const cut = numberOfLines === 1 ? cuts.line : cuts.lines;
  return [numberOfLines > 0 && cut, stated, style];
}

function PlainText(given: Props) {
  const { adjustsFontSizeToFit, minimumFontScale, ...props } = { ...given, style: [wrapping(given), withLines(given)] };
  if (adjustsFontSizeToFit) {
    return <FittedText {...props} fitInto={(element) => shrinkToFit(element, minimumFontScale)} />;
  }
  const { children, ellipsizeMode, numberOfLines } = props;
  if (ellipsizeMode === 'middle' && numberOfLines === 1 && typeof children === 'string') {
    return <FittedText {...props} fitInto={(element) => cutMiddle(element, children)} />;
  }
  return <WebText {...(props as TextProps)} />;
}

function Heading({ ref, ...props }: Props) {
  const [element, elementRef] = useElement(ref);
  useLayoutEffect(() => (element.current ? nameByHeading(element.current) : undefined), [element]);
  return <PlainText {...props} {...elementRef} />;
}

export function Text(props: Props) {
  return props.accessibilityRole === 'header' ? <Heading {...props} /> : <PlainText {...props} />;
}
