/**
 * Gives tests access to the disk and the vault of this page.
 */
import { disk } from '#/platform/disk';
import { VaultManagerModule } from '#/platform/modules/vault-manager';

await disk.open();

const parts = { disk, vault: VaultManagerModule };
export type Parts = typeof parts;
Object.assign(globalThis, parts);
document.title = 'Ready';
