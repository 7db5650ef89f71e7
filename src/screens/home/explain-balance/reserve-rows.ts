/**
 * Lists for what the ledger reserves a part of an account's native asset. The amounts of all rows add up to the total.
 */
import type { ImageName } from '#/app/theme';
import { Localize } from '#/base/localize';
import type { Message } from '#/platform/ledger-client';
import type { Account } from '#/storage/models/account';
import type { TrustLine } from '#/storage/models/trust-line';

export interface ReserveRow {
  key: string;
  icon?: ImageName;
  token?: TrustLine;
  label: string;
  /** Distinguishes rows that have the same label. */
  note?: string;
  /** The number of owner reserves. It is `undefined` for the account itself, which has the base reserve. */
  count?: number;
}

/** The account's objects on the ledger, without its trust lines. */
export interface Owned {
  objects: Message[];
  nfTokenPages: number;
}

export function reserveRows(account: Pick<Account, 'lines' | 'ownerCount'>, owned: Owned): ReserveRow[] {
  const tokens = [...(account.lines ?? [])].filter(({ obligation }) => !obligation).map(tokenRow);
  const objects = [...countTypes(owned.objects)].map(([type, count]) => objectRow(type, count));
  const rows = [...tokens, ...objects];
  const pages = owned.nfTokenPages;
  if (pages > 0) rows.push(iconRow(`NFTokenPages${pages > 1 ? ` (${pages})` : ''}`, pages));
  const rest = account.ownerCount - rows.reduce((sum, { count = 0 }) => sum + count, 0);
  if (rest > 0) rows.push(iconRow(Localize.t('global.otherReserveSeeExplorer'), rest));
  return [{ key: 'account', icon: 'IconAccount', label: Localize.t('account.walletReserve') }, ...rows];
}

const tokenRow = (token: TrustLine): ReserveRow => ({
  key: token.id,
  token,
  label: Localize.t('global.asset'),
  note: `(${token.getFormattedIssuer()})`,
  count: 1,
});

const iconRow = (label: string, count: number): ReserveRow => ({ key: label, icon: 'IconInfo', label, count });

function objectRow(type: string, count: number): ReserveRow {
  const name = type === 'PayChannel' ? Localize.t('events.paymentChannel') : type;
  if (count === 1) return iconRow(name, count);
  const isEnglish = name === type || Localize.getCurrentLocale().startsWith('en');
  return iconRow(`${name}${isEnglish ? 's' : ''} (${count})`, count);
}

/** Counts the objects of each type. The types are sorted by name. */
function countTypes(objects: Message[]): Map<string, number> {
  const counts = new Map<string, number>();
  for (const type of objects.map(({ LedgerEntryType }) => String(LedgerEntryType)).sort()) {
    counts.set(type, (counts.get(type) ?? 0) + 1);
  }
  return counts;
}
