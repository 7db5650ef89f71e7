/*
 * Lists example transactions with which accounts change their own settings, keys, tickets and
 * permissions, up to deleting themselves. Each entry pairs a sender and fields with the expected
 * changes, and only the payment with a ticket has to prepare something first. Bob's second
 * AccountSet takes back what the first one did, so these two must stay in this order.
 */
import { accounts } from '../../../fixtures/accounts';
import { textHex } from '../../seed/things';
import { send } from '../testing';
import type { Example } from './example';

const { alice, bob, exchange, risky, shop } = accounts;
/**
 * SetFlag and ClearFlag take this number, while the account stores the setting as the bit
 * 0x0080_0000 in its Flags.
 */
const defaultRipple = 8;

export const ownAccount: Example[] = [
  [
    'AccountSet',
    '',
    () => [bob, { Domain: textHex('bob.example'), SetFlag: defaultRipple }],
    { account: { Domain: textHex('bob.example'), Flags: 0x0080_0000 } },
  ],
  ['AccountSet', 'back again', () => [bob, { Domain: '', ClearFlag: defaultRipple }], { account: { Flags: 0 } }],
  [
    'TicketCreate',
    '',
    () => [bob, { TicketCount: 2 }],
    { entries: ['+Ticket', '+Ticket'], account: { TicketCount: 2 } },
  ],
  [
    'Payment',
    'with a ticket',
    (ledger) => {
      send(ledger, shop, { TransactionType: 'TicketCreate', TicketCount: 1 });
      // A ticket takes the number after that of its TicketCreate, and the account continues behind
      // it. If the creation had sequence 10, the ticket is 11 and the next sequence 12, so one
      // less gives the ticket.
      return [shop, { TicketSequence: ledger.nextSequence(shop.address) - 1, Destination: bob.address, Amount: '1' }];
    },
    { moves: ['bob +0.000001 XRP', 'shop -0.000001 XRP'], entries: ['-Ticket'] },
  ],
  ['SetRegularKey', '', () => [bob, { RegularKey: exchange.address }], { account: { RegularKey: exchange.address } }],
  [
    'SignerListSet',
    '',
    () => [bob, { SignerQuorum: 1, SignerEntries: [{ SignerEntry: { Account: alice.address, SignerWeight: 1 } }] }],
    { entries: ['+SignerList'] },
  ],
  ['DepositPreauth', '', () => [shop, { Authorize: alice.address }], { entries: ['+DepositPreauth'] }],
  [
    'AccountDelete',
    '',
    () => [risky, { Destination: bob.address }],
    { moves: ['bob +999.8 XRP', 'risky -999.8 XRP'], entries: ['-AccountRoot'] },
  ],
];
