/**
 * Keeps browsers from saving what people type into fields for secrets.
 *
 * Whatever a hidden field says of itself, they offer to save its text: when it has gone, or behind a key beside the page's
 * address, also while the app is locked. They pass over forms that are too large for a log-in, though, and a field can
 * belong to a form in which it doesn't stand.
 */
import { type RefObject, useLayoutEffect, useRef } from 'react';

/** Chromium passes over forms with more than 200 fields, and Firefox over those with more than five filled passwords. */
const largeForm = '<input type="password" value="••" disabled>'.repeat(200);
/** Wherever a new password may be asked for, Firefox offers to make one up, and saves it. Words like these tell it otherwise. */
const logInWords = '<button type="button" title="Log in"></button><a title="Forgot password"></a>';
const formId = 'secrets';

function addForm(): void {
  if (document.getElementById(formId)) return;
  const form = document.createElement('form');
  form.id = formId;
  form.hidden = true;
  form.innerHTML = largeForm + logInWords;
  document.body.append(form);
  // After all others, to whom it is a field.
  window.addEventListener('keydown', keepListShut);
}

/**
 * On an empty field, these keys have Firefox open its list of passwords, and then a screen reader says each letter. It stays shut
 * where nothing can be written.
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
 * Answers what the field says in `autocomplete`; nothing, if it never was hidden. One that is shown for a while says "off":
 * with anything else, its text gets into the file from which browsers restore their pages.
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
  // For a new password, some browsers would make one up and save it.
  if (isHidden) return 'one-time-code';
  return isSecret ? 'off' : undefined;
}
