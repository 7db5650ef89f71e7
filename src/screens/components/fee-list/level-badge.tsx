import { StyleService } from '#/app/theme';
import type { FeeType } from '#/ledger/network/network-fee';
import { Badge } from '#/ui/kit';
import { feeTypes } from './fee-types';

/** Also marks a high cost that has no levels. */
export const LevelBadge = ({ level }: { level: FeeType }) => (
  <Badge color={StyleService.value(feeTypes[level].color)} label={level} size="medium" />
);
