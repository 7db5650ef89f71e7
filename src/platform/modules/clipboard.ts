/**
 * The system's clipboard. Browsers give it to secure pages only, and ask the user before the app may read.
 */
export const ClipboardModule = {
  setString: async (text: string): Promise<void> => navigator.clipboard.writeText(text),
  getString: async (): Promise<string> => navigator.clipboard.readText(),
};
