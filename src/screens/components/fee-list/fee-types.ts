/**
 * The names and colours of the levels of the network fee.
 */
import type { FeeType } from '#/ledger/network/network-fee';

export const feeTypes = {
  LOW: { label: 'global.low', color: '$green' },
  MEDIUM: { label: 'global.medium', color: '$orange' },
  HIGH: { label: 'global.high', color: '$red' },
} as const satisfies Record<FeeType, object>;
