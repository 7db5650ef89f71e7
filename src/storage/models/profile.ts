/**
 * The app's registration at the backend. The record doesn't exist before the first one.
 */
import { StoredObject } from '#/platform/objects';
import { ProfileSchema } from '#/storage/database/schemas/current';

export class Profile extends StoredObject {
  static readonly schema = ProfileSchema.schema;

  declare username?: string;
  declare slug?: string;
  declare uuid?: string;
  declare deviceUUID?: string;
  /** The keys of all networks that offer exchanges, separated by ",". */
  declare swapNetworks?: string;
  declare signedTOSVersion?: number;
  declare signedTOSDate?: Date;
  declare accessToken?: string;
  declare refreshToken?: string;
  declare bearerHash?: string;
  /** Grows with every request to the backend. */
  declare idempotency: number;
  declare registerAt: Date;
  declare lastSync: Date;

  /** Leaves out secrets, because the result may appear in the log. */
  override toJSON(): Record<string, unknown> {
    const { accessToken: _, refreshToken: __, bearerHash: ___, ...shown } = super.toJSON();
    return shown;
  }
}
