/**
 * Changes the settings of an account.
 */

import { Localize, type TranslationKey } from '#/base/localize';
import { transactionFlags } from '#/ledger/codec/definitions/transaction-flags';
import { type Explanation, line, type Values } from '#/ledger/model/explanation';
import { Blob, FlagIndices, Hash128, Hash256, Hex, TransferRate, UInt32 } from '#/ledger/model/fields';
import { transaction } from '#/ledger/model/transaction';
import { readableHex } from './words';

const DISABLE_MASTER = 4;
const NO_FREEZE = 6;
/** The number of the second one depends on the network. */
const FOR_GOOD = ['asfNoFreeze', 'asfAllowTrustLineClawback'];

/** Some settings can also be changed with `Flags`: one flag turns a setting on, and the next one turns it off. */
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
  /** The names of the settings that it turns on. If the network has no name for one, it is the setting's number. */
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

  /** Afterwards only the regular key or the signers can sign for the account. */
  get disablesMasterKey(): boolean {
    return Number(this._tx.SetFlag) === DISABLE_MASTER;
  }

  /** The ledger only accepts the account's own key for this change, as long as that key is enabled. */
  get needsMasterKey(): boolean {
    return [DISABLE_MASTER, NO_FREEZE].includes(Number(this._tx.SetFlag));
  }

  /** `true` if the ledger never lets the account take this setting back. */
  get isForGood(): boolean {
    return FOR_GOOD.includes(this.SetFlag ?? '');
  }

  isNoOperation(): boolean {
    const { SetFlag, ClearFlag, ...others } = fields;
    const changes = (Object.keys(others) as (keyof typeof others)[]).some((name) => this[name] !== undefined);
    return !changes && this.flagsSet.length === 0 && this.flagsCleared.length === 0;
  }

  /** `true` if the transaction only uses up a ticket. Before the signature, `Sequence` isn't known yet. */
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

/** An empty text, 0 or a hash of zeros deletes the setting. */
function change(set: TranslationKey, removed: TranslationKey, values: Values): string | undefined {
  const [value] = Object.values(values);
  const isRemoved = value === '' || value === 0 || /^0{32,}$/.test(String(value));
  return isRemoved ? line(removed) : line(set, values);
}
