/**
 * Loads the texts of the translators' portal into the app. They are used until the app starts again.
 */
import { confirm, tell } from '#/app/dialogs/questions';
import { Navigator } from '#/app/navigation/navigator';
import { Localize } from '#/base/localize';
import { needed } from '#/base/within';
import { BackendService } from '#/services/backend-service';

const question =
  'Vorn Translation Portal language file detected. Do you want to load it into the app?' +
  '(To revert to the default translation, force quit Vorn and start Vorn again)\n\n' +
  "Only names in lists and settings change. What you sign, and every warning, keeps the app's own words.";

/** Returns `true` when the app shows the new texts. */
export async function loadTranslation(uuid: string, leave: () => Promise<unknown>): Promise<boolean> {
  if (!(await confirm({ title: 'Translation detected', message: question, proceed: 'Do it' }))) return false;
  const reply = await needed(BackendService.getTranslation(uuid)).catch(() => undefined);
  if (!reply?.meta.valid) {
    const reason = reply ? 'the request is not valid!' : 'Please try again!';
    await tell('Error', `Unable to load the translations, ${reason}`);
    return false;
  }
  Localize.setLocaleBundle(reply.meta.language, reply.translation);
  Navigator.reRender();
  await leave();
  return true;
}
