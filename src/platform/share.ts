/**
 * The system's share sheet. If there is none, people are asked whether they want to copy the text.
 */
import { dialogs } from '#/platform/dialogs';

type ShareContent = { title?: string; message?: string; url?: string };
type ShareAction = { action: 'sharedAction' | 'dismissedAction' };

const english = {
  share: 'Share',
  close: 'Close',
  copy: 'Copy',
  notCopied: 'Not copied: there is no access to the clipboard',
};
let wordsNow = () => english;

/** Sets the texts of the question in the app's language. */
export function configureShare(words: () => typeof english): void {
  wordsNow = words;
}

/** Returns `undefined` if the browser has no such sheet, or refuses to show it. */
async function shareBySystem(content: ShareData): Promise<ShareAction | undefined> {
  if (!navigator.canShare?.(content)) return undefined;
  try {
    await navigator.share(content);
    return { action: 'sharedAction' };
  } catch (error) {
    // The user has closed the sheet.
    const isClosed = error instanceof DOMException && error.name === 'AbortError';
    return isClosed ? { action: 'dismissedAction' } : undefined;
  }
}

function offerCopy(title: string | undefined, text: string): Promise<ShareAction> {
  const words = wordsNow();
  return new Promise((resolve, reject) => {
    const copy = async () => {
      try {
        await navigator.clipboard.writeText(text);
        resolve({ action: 'sharedAction' });
      } catch (failure) {
        dialogs.toast(words.notCopied);
        reject(failure);
      }
    };
    dialogs.alert({
      title: title ?? words.share,
      quoted: text,
      buttons: [
        { text: words.close, style: 'cancel', onPress: () => resolve({ action: 'dismissedAction' }) },
        { text: words.copy, onPress: copy },
      ],
    });
  });
}

export const Share = {
  sharedAction: 'sharedAction',
  dismissedAction: 'dismissedAction',

  async share({ title, message, url }: ShareContent): Promise<ShareAction> {
    const action = await shareBySystem({ title, text: message, url });
    return action ?? offerCopy(title, [message, url].filter(Boolean).join('\n'));
  },
} as const;
