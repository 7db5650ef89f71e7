/**
 * Text fields that keep the typed text out of the page's markup.
 *
 * Usually, a field with a `value` also writes each character into its attribute of that name, even if the field hides
 * its text. From there, the text gets into saved pages, error reports and traces. People may type a secret into any
 * field, so all fields here only keep their text as a property of the element.
 */
import { type Ref, type RefObject, useEffect, useLayoutEffect, useReducer, useRef } from 'react';
import type { TextInputProps } from 'react-native';
import { TextInput as WebTextInput } from 'react-native-web';
import { useSecretField } from '#/platform/secret-field';
import { caretIn } from './caret';
import { useElement } from './use-element';

type Field = HTMLInputElement | HTMLTextAreaElement;

/** Shows another text. A field that gets the focus later has the caret at the end, as on a phone. */
function setText(field: Field, text: string): void {
  // Some kinds of fields don't tell where the caret is.
  const caret = field.selectionEnd;
  const place = document.activeElement === field && caret !== null ? caretIn(text, field.value, caret) : text.length;
  field.value = text;
  if (caret !== null) field.setSelectionRange(place, place);
}

/**
 * Selects all text. A click moves the caret just after the field has got the focus, so this selects a second time,
 * unless people have already typed something.
 */
function selectAll(field: Field): void {
  const { value } = field;
  field.select();
  setTimeout(() => {
    if (document.activeElement === field && field.value === value) field.select();
  });
}

/**
 * The methods that phones have in addition, or that work differently there. A browser scrolls a field to the middle of
 * the screen when it gets the focus, and the page jumps. This `focus` scrolls no further than necessary.
 */
const phoneMethods = (field: Field) => ({
  focus(options?: FocusOptions) {
    HTMLElement.prototype.focus.call(field, { ...options, preventScroll: true });
    if (!options?.preventScroll) field.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  },
  setSelection: (start: number, end: number) => field.setSelectionRange(start, end),
});

/**
 * Returns a ref that is `true` while people put characters together, for example in Japanese. Another text would
 * interrupt them, and the characters that they have typed so far would appear twice.
 */
function useComposition(field: RefObject<Field | null>, onEnd: () => void): RefObject<boolean> {
  const isComposing = useRef(false);
  useEffect(() => {
    const element = field.current;
    const begin = () => {
      isComposing.current = true;
    };
    const end = () => {
      isComposing.current = false;
      // Some browsers only report the last change after this event.
      setTimeout(onEnd);
    };
    element?.addEventListener('compositionstart', begin);
    element?.addEventListener('compositionend', end);
    return () => {
      element?.removeEventListener('compositionstart', begin);
      element?.removeEventListener('compositionend', end);
    };
  }, [field, onEnd]);
  return isComposing;
}

/**
 * Returns what the return key does. Two props can decide it. Without them, the key only closes the keyboard of a phone.
 */
function submitBehavior({ multiline, ...props }: TextInputProps): TextInputProps['submitBehavior'] {
  if (props.submitBehavior) return props.submitBehavior;
  const { blurOnSubmit = !multiline && matchMedia('(pointer: coarse)').matches } = props;
  if (blurOnSubmit) return 'blurAndSubmit';
  return multiline ? 'newline' : 'submit';
}

/** Keeps a touch on the field for the field. The element around it would close the keyboard again. */
const takeTouch = () => true;

export function TextInput({
  value,
  defaultValue,
  ref,
  selectTextOnFocus,
  onChangeText,
  onFocus,
  ...props
}: TextInputProps & { ref?: Ref<unknown> }) {
  const [field, fieldRef] = useElement<Field>(ref);
  const [, drawAgain] = useReducer((count: number) => count + 1, 0);
  const autoComplete = useSecretField(field, props.secureTextEntry) ?? props.autoComplete ?? 'off';
  const isComposing = useComposition(field, drawAgain);

  // biome-ignore lint/correctness/useExhaustiveDependencies: only the first value counts.
  useLayoutEffect(() => {
    if (!field.current) return;
    Object.assign(field.current, phoneMethods(field.current));
    // Leaves room for the border that is drawn around a field.
    field.current.style.scrollMargin = '20px';
    if (defaultValue !== undefined) setText(field.current, defaultValue);
  }, []);

  useLayoutEffect(() => {
    if (isComposing.current || value === undefined) return;
    if (field.current && field.current.value !== value) setText(field.current, value);
  });

  const handleFocus: TextInputProps['onFocus'] = (event) => {
    onFocus?.(event);
    if (selectTextOnFocus && field.current) selectAll(field.current);
  };

  const handleChangeText = (text: string) => {
    onChangeText?.(text);
    // If the owner refuses the change, it doesn't draw the field again, and the refused text would stay.
    drawAgain();
  };

  return (
    <WebTextInput
      autoCorrect={false}
      onStartShouldSetResponder={takeTouch}
      {...props}
      {...fieldRef}
      autoComplete={autoComplete}
      submitBehavior={submitBehavior(props)}
      onChangeText={handleChangeText}
      onFocus={handleFocus}
    />
  );
}
