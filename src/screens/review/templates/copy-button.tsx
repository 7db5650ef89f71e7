import { copyText } from '#/app/dialogs/copy-text';
import { Localize } from '#/base/localize';
import { Button } from '#/ui/kit';

/** A button beside a caption. `copied` is the message after copying. */
export function CopyButton({ text, copied }: { text: string; copied: string }) {
  const copy = () => void copyText(text, copied);
  return (
    <Button icon="IconClipboard" iconSize={15} label={Localize.t('global.copy')} light onPress={copy} roundedMini />
  );
}
