/**
 * Remembers for which accounts the user wants push messages. The backend sends the messages, and must be told again if
 * it has forgotten the device.
 */
import { hasOwnKey } from '#/base/enums';
import { Preferences } from '#/base/preferences';
import type { Account } from '#/storage/models/account';
import { AccountRepository } from '#/storage/repositories';

/** "forgotten" means that the user wants the messages, but the backend must be told again. */
type Wish = 'wanted' | 'unwanted' | 'forgotten';

class PushAccountList {
  /** The wish for each address. */
  private wishes = new Map<string, Wish>();

  async initialize(): Promise<void> {
    this.wishes = new Map(JSON.parse((await Preferences.get('PUSH_ACCOUNTS')) ?? '[]'));
    AccountRepository.on('accountRemove', () => void this.save());
  }

  /** Stores what the backend was told. */
  keep(address: string, isWanted: boolean): Promise<void> {
    this.wishes.set(address, isWanted ? 'wanted' : 'unwanted');
    return this.save();
  }

  /** Call it when the backend has forgotten for which accounts people want messages. */
  async markForgotten(): Promise<void> {
    for (const account of AccountRepository.getAccounts()) {
      if (this.isWanted(account)) this.wishes.set(account.address, 'forgotten');
    }
    await this.save();
  }

  /** Returns the accounts about which the backend must be told again. */
  getForgotten(): Account[] {
    return AccountRepository.getAccounts().filter(({ address }) => this.isForgotten(address));
  }

  isForgotten(address: string): boolean {
    return this.wishes.get(address) === 'forgotten';
  }

  private isWanted(account: Account): boolean {
    const wish = this.wishes.get(account.address);
    // Earlier versions didn't store this. The app asks for messages whenever an account is added with its key, so they
    // count as wanted for such accounts.
    return wish ? wish !== 'unwanted' : hasOwnKey(account);
  }

  /** Stores the wishes, except those for accounts that were removed. */
  private save(): Promise<void> {
    this.wishes = new Map([...this.wishes].filter(([address]) => AccountRepository.findOne({ address })));
    return Preferences.set('PUSH_ACCOUNTS', JSON.stringify([...this.wishes]));
  }
}

export const PushAccounts = new PushAccountList();
