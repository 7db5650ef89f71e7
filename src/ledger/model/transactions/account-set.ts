/**
 * The settings of an account.
 */

import { Localize, type TranslationKey } from '#/base/localize';
import { transactionFlags } from '#/ledger/codec/definitions/transaction-flags';
import { type Explanation, line } from '#/ledger/model/explanation';
import { Blob, FlagIndices, Hash128, Hash256, Hex, TransferRate, UInt32 } from '#/ledger/model/fields';
import { transaction } from '#/ledger/model/transaction';
import { readableHex } from './words';

const DISABLE_MASTER = 4;
const NO_FREEZE = 6;

/** Some settings can also be told by bits of `Flags`, without an index: one bit to set, the next to clear. */
const { tfRequireDestTag, tfRequireAuth, tfDisallowXRP } = transactionFlags.AccountSet;
const settingBits = { asfRequireDest: tfRequireDestTag, asfRequireAuth: tfRequireAuth, asfDisallowXRP: tfDisallowXRP };

const fields = {
  SetFlag: FlagIndices,
  ClearFlag: FlagIndices,
  Domain: Hex,
  EmailHash: Hash128,
  MessageKey: Blob,
  TransferRate,
  TickSize: UInt32,
  NFTokenMinter: Blob,
  WalletLocator: Hash256,
  WalletSize: UInt32,
};

export class AccountSet extends transaction('AccountSet', fields) {
  /** Settings that it turns on, by name. One that the network doesn't name goes by its index. */
  get flagsSet(): string[] {
    return this.namesOf(this.SetFlag || this._tx.SetFlag, 1);
  }

  get flagsCleared(): string[] {
    return this.namesOf(this.ClearFlag || this._tx.ClearFlag, 2);
  }

  private namesOf(flag: unknown, shift: 1 | 2): string[] {
    const told = Object.entries(settingBits).filter(([, bit]) => Number(this._tx.Flags) & (bit * shift));
    return [...(flag ? [String(flag)] : []), ...told.map(([name]) => name)];
  }

  /** The account can then be signed for with its regular key or its signers only. */
  get disablesMasterKey(): boolean {
    return Number(this._tx.SetFlag) === DISABLE_MASTER;
  }

  /** The ledger takes it from no other key while that one counts. */
  get needsMasterKey(): boolean {
    return [DISABLE_MASTER, NO_FREEZE].includes(Number(this._tx.SetFlag));
  }

  isNoOperation(): boolean {
    const { SetFlag, ClearFlag, ...others } = fields;
    const changes = (Object.keys(others) as (keyof typeof others)[]).some((name) => this[name] !== undefined);
    return !changes && this.flagsSet.length === 0 && this.flagsCleared.length === 0;
  }

  /** A ticket goes by being used, whatever for. Before the signature there is no other number yet. */
  isCancelTicket(): boolean {
    return !this.Sequence && Boolean(this.TicketSequence);
  }
}

export const AccountSetInfo: Explanation<AccountSet> = {
  label: (item) =>
    Localize.t(item.isNoOperation() && item.isCancelTicket() ? 'events.cancelTicket' : 'events.updateAccountSettings'),

  lines: (item) => [
    line('events.thisIsAnAccountSetTransaction'),
    ...(item.isNoOperation() ? [nothingChanges(item)] : changes(item)),
  ],
};

function nothingChanges(item: AccountSet): string | undefined {
  return item.isCancelTicket()
    ? line('events.thisTransactionClearTicket', { ticketSequence: item.TicketSequence })
    : line('events.thisTransactionDoesNotEffectAnyAccountSettings');
}

function changes(item: AccountSet): (string | undefined)[] {
  const { Domain, EmailHash, MessageKey, TransferRate, NFTokenMinter, WalletLocator, WalletSize } = item;
  return [
    change('events.itSetsAccountDomainTo', 'events.itRemovesTheAccountDomain', {
      domain: Domain && readableHex(String(item._tx.Domain)),
    }),
    change('events.itSetsAccountEmailHashTo', 'events.itRemovesTheAccountEmailHash', { emailHash: EmailHash }),
    change('events.itSetsAccountMessageKeyTo', 'events.itRemovesTheAccountMessageKey', { messageKey: MessageKey }),
    change('events.itSetsAccountTransferRateTo', 'events.itRemovesTheAccountTransferRate', {
      transferRate: TransferRate && `${Localize.formatNumber(TransferRate)}%`,
    }),
    change('events.itSetsAccountMinterTo', 'events.itRemovesTheAccountMinter', { minter: NFTokenMinter }),
    ...item.flagsSet.map((flag) => line('events.itSetsTheAccountFlag', { flag })),
    ...item.flagsCleared.map((flag) => line('events.itClearsTheAccountFlag', { flag })),
    change('events.itSetsAccountWalletLocatorTo', 'events.itRemovesTheAccountWalletLocator', {
      walletLocator: WalletLocator,
    }),
    change('events.itSetsAccountWalletSizeTo', 'events.itRemovesTheAccountWalletSize', { walletSize: WalletSize }),
  ];
}

/** An empty text, a zero and a hash of zeros take the setting away. */
function change(
  set: TranslationKey,
  removed: TranslationKey,
  values: Record<string, string | number | undefined>,
): string | undefined {
  const [value] = Object.values(values);
  const isRemoved = value === '' || value === 0 || /^0{32,}$/.test(String(value));
  return isRemoved ? line(removed) : line(set, values);
}
