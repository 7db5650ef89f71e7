/**
 * Opens the storage of the app without its screens, to add accounts to it.
 */
import { disk } from '#/platform/disk';
import { Storage } from '#/storage/database/storage';
import { inside } from '../../tests/pages/inside';

await disk.open();
await new Storage().initialize();
Object.assign(window, { inside });
document.title = 'Ready';
