/**
 * The share sheet: the system's own, or a question whether to copy the text.
 */
import { dialogs } from '#/platform/dialogs';

export type ShareContent = { title?: string; message?: string; url?: string };
export type ShareAction = { action: 'sharedAction' | 'dismissedAction' };

async function shareBySystem(content: ShareData): Promise<ShareAction> {
  try {
    await navigator.share(content);
    return { action: 'sharedAction' };
  } catch (error) {
    // The user closed the sheet.
    if (error instanceof DOMException && error.name === 'AbortError') return { action: 'dismissedAction' };
    throw error;
  }
}

function offerCopy(title: string, text: string): Promise<ShareAction> {
  return new Promise((resolve, reject) => {
    const copy = async () => {
      try {
        await navigator.clipboard.writeText(text);
        resolve({ action: 'sharedAction' });
      } catch (failure) {
        dialogs.toast('Not copied: there is no access to the clipboard');
        reject(failure);
      }
    };
    dialogs.alert({
      title,
      // In quotation marks: the text may be a stranger's, and must not pass for the app's own.
      message: `“${text}”`,
      buttons: [
        { text: 'Close', style: 'cancel', onPress: () => resolve({ action: 'dismissedAction' }) },
        { text: 'Copy', onPress: copy },
      ],
    });
  });
}

export const Share = {
  sharedAction: 'sharedAction',
  dismissedAction: 'dismissedAction',

  async share({ title = 'Share', message, url }: ShareContent): Promise<ShareAction> {
    const content = { title, text: message, url };
    if (navigator.canShare?.(content)) return shareBySystem(content);
    return offerCopy(title, [message, url].filter(Boolean).join('\n'));
  },
} as const;
