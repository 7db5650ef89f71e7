/**
 * Text fields that keep what is typed out of the page's markup.
 *
 * A field with a `value` writes every character into its attribute of that name, hidden or not, and from there it gets
 * into saved pages, error reports and traces. Any field may be given a secret, so all of them hold their text as a
 * property of the element only.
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
  // Some kinds of fields don't tell.
  const caret = field.selectionEnd;
  const place = document.activeElement === field && caret !== null ? caretIn(text, field.value, caret) : text.length;
  field.value = text;
  if (caret !== null) field.setSelectionRange(place, place);
}

/** A click puts the caret somewhere just after the focus has come. Whoever is quicker keeps what they have typed. */
function selectAll(field: Field): void {
  const { value } = field;
  field.select();
  setTimeout(() => {
    if (document.activeElement === field && field.value === value) field.select();
  });
}

/**
 * What a phone's fields do otherwise, or have besides. A browser brings a field that it gives the focus to the middle, and
 * the page jumps; here it moves no further than it must.
 */
const phoneMethods = (field: Field) => ({
  focus(options?: FocusOptions) {
    HTMLElement.prototype.focus.call(field, { ...options, preventScroll: true });
    if (!options?.preventScroll) field.scrollIntoView({ block: 'nearest', inline: 'nearest' });
  },
  setSelection: (start: number, end: number) => field.setSelectionRange(start, end),
});

/**
 * Whether somebody is putting characters together, as people write Japanese. Another text would break that off, and what
 * has been typed so far would come twice.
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
      // Some browsers tell the last change only now.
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

/** What the return key does, from either of the two ways to ask for it. Unasked, it only puts a phone's keyboard away. */
function submitBehavior({ multiline, ...props }: TextInputProps): TextInputProps['submitBehavior'] {
  if (props.submitBehavior) return props.submitBehavior;
  const { blurOnSubmit = !multiline && matchMedia('(pointer: coarse)').matches } = props;
  if (blurOnSubmit) return 'blurAndSubmit';
  return multiline ? 'newline' : 'submit';
}

/** A touch on a field is for the field alone: what it stands in would put the keyboard away again. */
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

  // biome-ignore lint/correctness/useExhaustiveDependencies: a first text, not a wish that can change.
  useLayoutEffect(() => {
    if (!field.current) return;
    Object.assign(field.current, phoneMethods(field.current));
    // Room for the frame that is drawn around a field.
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
    // The owner may refuse the change, and then it has nothing new to draw.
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
