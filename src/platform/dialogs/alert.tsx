/**
 * Alerts, and dialogs that ask for a text.
 */
import { useId, useRef } from 'react';
import { showDialog } from '#/platform/navigation/overlays';
import { DialogField } from './dialog-field';
import styles from './dialogs.module.css';
import { Ground } from './ground';
import type { AlertContent, DialogButton, PromptContent } from './types';

export const showAlert = (content: AlertContent) => show(content);

/** Passes the text to the buttons. */
export const showPrompt = ({ defaultValue, placeholder, secure, cancelable = true, ...content }: PromptContent) =>
  show({ ...content, cancelable }, { defaultValue, placeholder, secure });

type FieldContent = Pick<PromptContent, 'defaultValue' | 'placeholder' | 'secure'>;

function show(content: AlertContent, field?: FieldContent): void {
  const { cancelable, layer, until } = content;
  if (until?.aborted) return;
  const buttons = content.buttons?.length ? content.buttons : [{ text: 'OK' }];

  const answer = (button?: DialogButton, text?: string) => {
    if (close()) button?.onPress?.(text);
  };
  const cancel = () => {
    const button = buttons.length > 1 ? buttons.find(({ style }) => style === 'cancel') : buttons[0];
    // Closing the dialog has the same effect as a button without an action, or as the only button.
    if (cancelable ?? (button || buttons.some(({ onPress }) => !onPress))) answer(button);
  };

  const draw = () => (
    <Alert {...content} buttons={buttons} field={field} onAnswer={answer} onOutside={cancelable ? cancel : undefined} />
  );
  const close = showDialog({ draw, onBack: cancel, isQuestion: true }, layer);
  until?.addEventListener('abort', () => answer(), { once: true });
}

/** In Latin letters. */
const longestInRow = 13;

/** Chinese, Japanese and Korean characters count twice, because they are twice as wide. */
const lengthOf = (label: string) => label.replaceAll(/[\u2e80-\u9fff\uac00-\ud7af\uff00-\uff60]/g, 'ww').length;

interface Props extends AlertContent {
  buttons: DialogButton[];
  field?: FieldContent;
  onAnswer: (button: DialogButton | undefined, text?: string) => void;
  onOutside?: () => void;
}

function Alert({ title, message, quoted, dark, buttons, field, onAnswer, onOutside }: Props) {
  const id = useId();
  const input = useRef<HTMLInputElement>(null);
  const press = (button?: DialogButton) => onAnswer(button, input.current?.value);
  const last = buttons.at(-1);
  // Two buttons with short labels stand side by side. Otherwise the buttons are stacked, and the last one, which is the
  // answer, comes first.
  const isColumn = buttons.length > 2 || buttons.some(({ text = '' }) => lengthOf(text) > longestInRow);
  // The return key must not delete anything by accident.
  const safest = last?.style === 'destructive' ? buttons.find(({ style }) => style !== 'destructive') : last;
  return (
    <Ground place="centre" dark={dark} onOutside={onOutside}>
      <div
        // With the role "alertdialog", screen readers would read it twice: when it opens, and when it gets the focus.
        role="dialog"
        aria-modal="true"
        // The message is part of the name. As a description, some screen readers would read it twice.
        aria-labelledby={`${id}t ${id}m`}
        aria-describedby={quoted ? `${id}q` : undefined}
        data-alert=""
        className={styles.card}
        tabIndex={-1}
      >
        {title && (
          <h2 id={`${id}t`} className={styles.title}>
            {title}
          </h2>
        )}
        {message && (
          <p id={`${id}m`} className={styles.message}>
            {message}
          </p>
        )}
        {quoted && (
          <blockquote id={`${id}q`} className={styles.quoted}>
            {quoted}
          </blockquote>
        )}
        {field && (
          <DialogField
            ref={input}
            aria-labelledby={`${id}t`}
            defaultValue={field.defaultValue}
            isSecret={field.secure}
            onSubmit={() => press(last)}
            placeholder={field.placeholder}
          />
        )}
        <div className={`${styles.buttons} ${isColumn ? styles.column : ''}`}>
          {(isColumn ? buttons.toReversed() : buttons).map((button, index) => (
            <button
              // biome-ignore lint/suspicious/noArrayIndexKey: the buttons never change.
              key={index}
              type="button"
              className={`${styles.button} ${styles[look(button, button === last)]}`}
              // biome-ignore lint/a11y/noAutofocus: a dialog takes the focus.
              autoFocus={!field && button === safest}
              onClick={() => press(button)}
            >
              {button.text}
            </button>
          ))}
        </div>
      </div>
    </Ground>
  );
}

function look({ style }: DialogButton, isLast: boolean): 'destructive' | 'primary' | 'plain' {
  if (style === 'destructive') return 'destructive';
  return isLast && style !== 'cancel' ? 'primary' : 'plain';
}
