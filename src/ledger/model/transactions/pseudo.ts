/**
 * Requests to sign that are never submitted: a sign-in, which proves who the user is, and a claim on a payment channel.
 */
import { Amount, Hash256 } from '#/ledger/model/fields';
import { pseudoTransaction } from '#/ledger/model/transaction';

export class SignIn extends pseudoTransaction('SignIn', {}) {}

export class PaymentChannelAuthorize extends pseudoTransaction('PaymentChannelAuthorize', {
  Channel: Hash256,
  Amount,
}) {}
