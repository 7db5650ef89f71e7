import { ClipboardModule } from '#/platform/modules/clipboard';

/** Both functions reject if the system or the user doesn't allow them. */
export const Clipboard = {
  setString: (text: string): Promise<void> => ClipboardModule.setString(text),
  getString: (): Promise<string> => ClipboardModule.getString(),
};
