/**
 * The backend's record of this app.
 */

import type { Fields } from '#/storage/models/fields';
import { Profile } from '#/storage/models/profile';
import { BaseRepository } from './base-repository';

interface Events {
  profileUpdate: [profile: Profile, changes: Fields<Profile>];
}

class ProfileRecords extends BaseRepository<Profile, Events> {
  getProfile(): Profile | undefined {
    return this.findAll()[0];
  }

  async saveProfile(changes: Fields<Profile>): Promise<Profile> {
    return this.store(() => {
      const profile = this.getProfile();
      const saved = profile ? Object.assign(profile, changes) : this.database.create(Profile, changes);
      this.emit('profileUpdate', saved, changes);
      return saved;
    });
  }

  /** Stores the number of requests to the backend. Does nothing before there is a profile. */
  updateIdempotency(idempotency: number): void {
    const profile = this.getProfile();
    if (profile) this.safeWrite(() => Object.assign(profile, { idempotency }));
  }
}

export const ProfileRepository = new ProfileRecords(Profile);
