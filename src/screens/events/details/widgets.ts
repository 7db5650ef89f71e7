/**
 * All parts of the details, from top to bottom.
 */
import type { ReactNode } from 'react';
import { ActionButtonsWidget } from './action-buttons-widget';
import { AssetsMutationsWidget } from './amounts-widget';
import { MemoWidget } from './memo-widget';
import { ParticipantsWidget } from './parties-widget';
import { ReserveChangeWidget } from './reserve-widget';
import {
  ExplainWidget,
  FeeWidget,
  FlagsWidget,
  HookDetailsWidget,
  IdentifierWidget,
  InvoiceIdWidget,
  LabelWidget,
  ValidatedLedgerWidget,
  WarningsWidget,
} from './summary-widgets';
import { TransferRateWidget } from './transfer-rate-widget';
import type { WidgetProps } from './widget-props';

/**
 * A widget gets the same props as its neighbours and decides by itself whether it has something to
 * show.
 */
type Widget = (props: WidgetProps) => ReactNode;

/**
 * The order of these keys is the order on the screen, so moving a line moves a part. `satisfies`
 * checks each component against `Widget`, but keeps the exact keys for the code that uses them.
 */
export const widgets = {
  LabelWidget,
  AssetsMutationsWidget,
  MemoWidget,
  ReserveChangeWidget,
  ParticipantsWidget,
  ActionButtonsWidget,
  WarningsWidget,
  IdentifierWidget,
  ExplainWidget,
  FlagsWidget,
  InvoiceIdWidget,
  HookDetailsWidget,
  FeeWidget,
  TransferRateWidget,
  ValidatedLedgerWidget,
} satisfies Record<string, Widget>;
