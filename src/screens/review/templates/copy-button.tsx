import { Toast } from '#/app/dialogs';
import { Clipboard } from '#/base/clipboard';
import { Localize } from '#/base/localize';
import { Button } from '#/ui/kit';

/** Stands beside a caption. `copied` is what it says afterwards. */
export function CopyButton({ text, copied }: { text: string; copied: string }) {
  const copy = () => {
    Clipboard.setString(text);
    Toast(copied);
  };
  return (
    <Button icon="IconClipboard" iconSize={15} label={Localize.t('global.copy')} light onPress={copy} roundedMini />
  );
}
