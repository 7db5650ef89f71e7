/**
 * A table of all reasons not to pay somebody. Every screen that starts a payment uses it.
 */
import { Localize, type TranslationKey } from '#/base/localize';
import { LoggerService } from '#/base/logger';
import { recordOf } from '#/base/unknown';
import { helpful, needed } from '#/base/within';
import type { AmountValue } from '#/ledger/model/fields';
import { NormalizeCurrencyCode } from '#/ledger/model/monetary';
import { hasRoomFor } from '#/ledger/model/transactions/payment-validation';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import type { LineRecord } from '#/ledger/network/trust-line-record';
import { BigNumber } from '#/platform/decimal';
import { AdvisoryChecks } from '#/services/advisory-checks';
import { BackendService } from '#/services/backend-service';
import { type AccountAdvisory, ResolverService } from '#/services/resolver-service';

const logger = LoggerService.createLogger('Concerns');

export interface IntendedPayment {
  address: string;
  /** 0 is a valid tag. */
  tag?: number;
  /** `undefined` if only a recipient is chosen. */
  amount?: AmountValue;
}

export interface RecipientFacts {
  advisory: AccountAdvisory;
  /** The recipient's trust line for the token. */
  line?: LineRecord;
}

export type ConcernName =
  | 'PROBABLE_SCAM'
  | 'CONFIRMED_SCAM'
  | 'TOKEN_TO_NEW_ACCOUNT'
  | 'TOO_LITTLE_TO_CREATE'
  | 'AMOUNT_CREATE_ACCOUNT'
  | 'NO_TRUST_LINE'
  | 'TRUST_LINE_FULL'
  | 'BLACK_HOLE'
  | 'DISALLOWED_XRP_FLAG'
  | 'TAG_REQUIRED';

export interface Concern {
  name: ConcernName;
  type: 'warning' | 'error';
  text: string;
  /** `true` if the payment is impossible, or would be lost completely. */
  isFinal: boolean;
}

interface Row extends Partial<Pick<Concern, 'type' | 'isFinal'>> {
  name: ConcernName;
  key: TranslationKey;
  applies: (payment: IntendedPayment, facts: RecipientFacts) => boolean;
}

const isToken = ({ amount }: IntendedPayment) => Boolean(amount?.issuer);
const isNative = ({ amount }: IntendedPayment) => amount !== undefined && !amount.issuer && !amount.mpt_issuance_id;
const isBelowReserve = ({ amount }: IntendedPayment) =>
  new BigNumber(amount?.value ?? 0).isLessThan(NetworkService.getNetworkReserve().BaseReserve);

/** Issuers receive their own tokens without a trust line. */
const needsLine = (payment: IntendedPayment) => isToken(payment) && payment.amount?.issuer !== payment.address;
const isInUse = ({ limit, balance }: LineRecord) => Number(limit) !== 0 || Number(balance) !== 0;

/** The most serious reasons come first. */
const rows: Row[] = [
  {
    name: 'PROBABLE_SCAM',
    key: 'send.destinationIsProbableIsScam',
    applies: (_, { advisory }) => advisory.danger === 'PROBABLE' || advisory.danger === 'HIGH_PROBABILITY',
  },
  {
    name: 'CONFIRMED_SCAM',
    type: 'error',
    key: 'send.destinationIsConfirmedAsScam',
    applies: (_, { advisory }) => advisory.danger === 'CONFIRMED',
  },
  {
    name: 'TOKEN_TO_NEW_ACCOUNT',
    isFinal: true,
    key: 'send.destinationCannotActivateWithIOU',
    applies: (payment, { advisory }) => !advisory.exist && isToken(payment),
  },
  {
    name: 'TOO_LITTLE_TO_CREATE',
    isFinal: true,
    key: 'send.destinationNotExistTooLittleToCreate',
    applies: (payment, { advisory }) => !advisory.exist && isNative(payment) && isBelowReserve(payment),
  },
  {
    name: 'AMOUNT_CREATE_ACCOUNT',
    key: 'send.destinationNotExistCreationWarning',
    applies: (payment, { advisory }) => !advisory.exist && isNative(payment) && !isBelowReserve(payment),
  },
  {
    name: 'NO_TRUST_LINE',
    type: 'error',
    isFinal: true,
    key: 'send.unableToSendPaymentRecipientDoesNotHaveTrustLine',
    applies: (payment, { line }) => needsLine(payment) && !(line && isInUse(line)),
  },
  {
    name: 'TRUST_LINE_FULL',
    type: 'error',
    isFinal: true,
    key: 'send.unableToSendPaymentTrustLineLimitIsExceeded',
    applies: (payment, { line }) =>
      needsLine(payment) && line !== undefined && !hasRoomFor(payment.amount?.value ?? '0', line),
  },
  {
    name: 'BLACK_HOLE',
    isFinal: true,
    key: 'send.theDestinationAccountIsSetAsBlackHole',
    applies: ({ address }, { advisory }) => AdvisoryChecks.isBlackHoleKey(address) || advisory.blackHole === true,
  },
  {
    name: 'DISALLOWED_XRP_FLAG',
    key: 'send.sendToAccountWithDisallowNativeAssetFlagWarning',
    applies: (payment, { advisory }) => advisory.disallowIncomingXRP === true && isNative(payment),
  },
  {
    name: 'TAG_REQUIRED',
    key: 'send.thisAddressRequiredDestinationTag',
    applies: ({ tag }, { advisory }) => advisory.requireDestinationTag === true && tag === undefined,
  },
];

/** Returns the first reason that the user hasn't accepted yet. */
export function nextConcern(
  payment: IntendedPayment,
  facts: RecipientFacts,
  accepted: readonly ConcernName[] = [],
): Concern | undefined {
  const row = rows.find(({ name, applies }) => !accepted.includes(name) && applies(payment, facts));
  if (!row) return undefined;
  const nativeAsset = NetworkService.getNativeAsset();
  const { name, key, type = 'warning', isFinal = false } = row;
  const values = {
    nativeAsset,
    baseReserve: NetworkService.getNetworkReserve().BaseReserve,
    amount: Localize.formatNumber(payment.amount?.value, 0, false),
    currency: NormalizeCurrencyCode(payment.amount?.currency ?? nativeAsset),
  };
  return { name, type, isFinal, text: Localize.t(key, values) };
}

/** Rejects if the backend or the ledger doesn't answer in time. */
export async function findFacts(payment: IntendedPayment): Promise<RecipientFacts> {
  const { address, amount } = payment;
  const { issuer, currency = '' } = amount ?? {};
  const answers = Promise.all([
    ResolverService.getAccountAdvisoryInfo(address),
    issuer && needsLine(payment) ? LedgerService.getFilteredAccountLine(address, { issuer, currency }) : undefined,
  ]);
  const [advisory, line] = await needed(answers);
  return { advisory, line };
}

/**
 * For an address that gets something else than money. Nothing that isn't known in time holds people up: they may have to
 * replace a stolen key.
 */
export async function findFactsOfHolder(address: string): Promise<RecipientFacts> {
  const [advisory, reply] = await Promise.all([
    helpful(BackendService.getAccountAdvisory(address)).catch((failure) => logger.warn('getAccountAdvisory', failure)),
    helpful(LedgerService.getAccountInfo(address)).catch((failure) => logger.warn('getAccountInfo', failure)),
  ]);
  const { account_data: data, account_flags: flags } = recordOf(reply);
  const blackHole = AdvisoryChecks.checkBlackHoleAccount(recordOf(data), recordOf(flags));
  // Whether the ledger knows the address doesn't matter, because a key needs no account of its own.
  return { advisory: { exist: true, danger: advisory?.danger ?? 'UNKNOWN', blackHole } };
}
