/**
 * For which accounts the user wants push messages. The backend sends them. After it has forgotten the device, it has to be
 * told again.
 */
import { AccessLevels } from '#/base/enums';
import { Preferences } from '#/base/preferences';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';

/** "forgotten": the messages are wanted, and the backend has yet to be told again. */
type Wish = 'wanted' | 'unwanted' | 'forgotten';

class PushAccountList {
  /** By address. */
  private wishes = new Map<string, Wish>();

  async initialize(): Promise<void> {
    this.wishes = new Map(JSON.parse((await Preferences.get('PUSH_ACCOUNTS')) ?? '[]'));
  }

  /** What the backend has been told. */
  keep(address: string, isWanted: boolean): Promise<void> {
    this.wishes.set(address, isWanted ? 'wanted' : 'unwanted');
    return this.save();
  }

  /** The backend no longer knows for which accounts they are wanted. */
  async markForgotten(): Promise<void> {
    for (const account of AccountRepository.getAccounts()) {
      if (this.isWanted(account)) this.wishes.set(account.address, 'forgotten');
    }
    await this.save();
  }

  /** The accounts that the backend has to be told of again. */
  getForgotten(): Account[] {
    return AccountRepository.getAccounts().filter(({ address }) => this.wishes.get(address) === 'forgotten');
  }

  private isWanted({ address, accessLevel }: Account): boolean {
    const wish = this.wishes.get(address);
    // The app asks for push messages for every account that is added with its key. Earlier releases didn't keep a record.
    return wish ? wish !== 'unwanted' : accessLevel === AccessLevels.Full;
  }

  /** Leaves out accounts that were removed. */
  private save(): Promise<void> {
    this.wishes = new Map([...this.wishes].filter(([address]) => AccountRepository.findOne({ address })));
    return Preferences.set('PUSH_ACCOUNTS', JSON.stringify([...this.wishes]));
  }
}

export const PushAccounts = new PushAccountList();
