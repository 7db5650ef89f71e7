/**
 * Prevents browsers from saving what people type into fields for secrets.
 *
 * Browsers offer to save the text of a hidden field, whatever its attributes say: when the field disappears, or with a
 * key beside the address, even while the app is locked. But they ignore forms that are too large for a log-in, and a
 * field can belong to a form that is elsewhere in the page.
 */
import { type RefObject, useLayoutEffect, useRef } from 'react';

/** Chromium ignores forms with more than 200 fields, and Firefox ignores those with more than five filled passwords. */
const largeForm = '<input type="password" value="••" disabled>'.repeat(200);
/**
 * Firefox offers to generate and save a password wherever it expects a new one. These words make it believe that the
 * form is for logging in.
 */
const logInWords = '<button type="button" title="Log in"></button><a title="Forgot password"></a>';
const formId = 'secrets';

function addForm(): void {
  if (document.getElementById(formId)) return;
  const form = document.createElement('form');
  form.id = formId;
  form.hidden = true;
  form.innerHTML = largeForm + logInWords;
  document.body.append(form);
  // Added last, so that all other listeners have seen the key.
  window.addEventListener('keydown', keepListShut);
}

/**
 * In an empty field, these keys open Firefox's list of passwords, and a screen reader then says every letter. The list
 * stays closed if the field is read-only.
 */
function keepListShut({ key, target: field }: KeyboardEvent): void {
  const opensList = key === 'ArrowUp' || key === 'ArrowDown';
  if (!opensList || !(field instanceof HTMLInputElement) || field.type !== 'password' || field.readOnly) return;
  field.readOnly = true;
  setTimeout(() => {
    field.readOnly = false;
  });
}

/**
 * Returns the value for the field's `autocomplete`, or `undefined` if the field was never hidden. A field that is shown
 * for a while gets "off": with any other value, browsers would store its text to restore the page later.
 */
export function useSecretField(
  field: RefObject<Element | null>,
  isHidden = false,
): 'one-time-code' | 'off' | undefined {
  const wasHidden = useRef(false);
  wasHidden.current ||= isHidden;
  const isSecret = wasHidden.current;
  useLayoutEffect(() => {
    if (!isSecret) return;
    addForm();
    field.current?.setAttribute('form', formId);
  }, [field, isSecret]);
  // With "new-password", some browsers would generate a password and save it.
  if (isHidden) return 'one-time-code';
  return isSecret ? 'off' : undefined;
}
