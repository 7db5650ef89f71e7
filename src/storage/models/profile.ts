/**
 * What the backend knows this app by. There is none before the first registration.
 */
import { StoredObject } from '#/platform/objects';
import { ProfileSchema } from '#/storage/database/schemas/current';

export class Profile extends StoredObject {
  static readonly schema = ProfileSchema.schema;

  declare username?: string;
  declare slug?: string;
  declare uuid?: string;
  declare deviceUUID?: string;
  /** Keys of the networks that offer swaps, joined by ",". */
  declare swapNetworks?: string;
  declare signedTOSVersion?: number;
  declare signedTOSDate?: Date;
  declare accessToken?: string;
  declare refreshToken?: string;
  declare bearerHash?: string;
  /** Raised with every request to the backend. */
  declare idempotency: number;
  declare registerAt: Date;
  declare lastSync: Date;

  /** This form may reach the session log. */
  override toJSON(): Record<string, unknown> {
    const { accessToken: _, refreshToken: __, bearerHash: ___, ...shown } = super.toJSON();
    return shown;
  }
}
