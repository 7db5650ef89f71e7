/**
 * The system's clipboard. Browsers only offer it to secure pages, and ask the user before the app may read it.
 */
export const ClipboardModule = {
  setString: async (text: string): Promise<void> => navigator.clipboard.writeText(text),
  getString: async (): Promise<string> => navigator.clipboard.readText(),
};
