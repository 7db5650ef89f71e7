import { copyText } from '#/app/dialogs/copy-text';
import { Localize } from '#/base/localize';
import { Button } from '#/ui/kit';

/** Stands beside a caption. `copied` is what it says afterwards. */
export function CopyButton({ text, copied }: { text: string; copied: string }) {
  const copy = () => void copyText(text, copied);
  return (
    <Button icon="IconClipboard" iconSize={15} label={Localize.t('global.copy')} light onPress={copy} roundedMini />
  );
}
