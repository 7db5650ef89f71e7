import { transactionType } from './transaction-type';

/** Only calls the hooks of its accounts. */
export const invoke = transactionType({
  asset: 'XAH',
  optional: ['Blob', 'Destination', 'InvoiceID'],
  apply: () => undefined,
});
