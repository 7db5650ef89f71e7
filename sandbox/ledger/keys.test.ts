/*
 * Compares the computed index of several kinds of entries with known values. A change to the
 * hashed parts, their order or the letter of a kind gives a completely different hash and fails
 * here.
 */
import { expect, test } from 'vitest';
import { decimal, native } from './amounts';
import { accountKey, ammKey, bookKey, channelKey, escrowKey, lineKey, nftOfferKey, offerKey, ticketKey } from './keys';

const bch = { currency: 'BCH', issuer: 'rcyS4CeCZVYvTiKcxj6Sx32ibKwcDHLds' };
/**
 * A currency as 40 hex digits, which are 20 bytes, in contrast to the three-letter codes in other
 * rows.
 */
const pool = '03930D02208264E2E40EC1B0C09E4DB96EE197B1';

// The keys are computed while this table is built, so a key function that throws stops the whole
// file and not just its row. In the order book row, the last 16 digits, 5D111AFA1F573DF6, encode
// the price and only the 48 before them come from the hash. The pool row depends on the order of
// its assets, because ammKey doesn't sort them.
test.each([
  [
    'account',
    accountKey('rUwaiErsYE5kibUUtaPczXZVVd73VNy4R9'),
    '53383A918D45DEF78DED23CE5141C0FAB44661D602465F5FCFC487792448F1E2',
  ],
  [
    'trust line',
    lineKey('rMEdVzU8mtEArzjrN9avm3kA675GX7ez8W', 'rUwaiErsYE5kibUUtaPczXZVVd73VNy4R9', pool),
    '32951EDAF938635BE23319144E5420B4F2D19E81483B5759F535FEF0730AF797',
  ],
  [
    'offer',
    offerKey('r3rhWeE31Jt5sWmi4QiGLMZnY3ENgqw96W', 56768893),
    'E284EF740006031D49F6EDACA80AD8CC3A7507318ADAAE8781A846CF26351C6F',
  ],
  [
    'order book, with the price',
    bookKey(native, bch, decimal('24755081083').div('51.41523894181696')),
    '33C81D720DBA84863A1510FD5C6C3E9224F0F5778261CF175D111AFA1F573DF6',
  ],
  [
    'ticket',
    ticketKey('rf4VZ6LYKnPY1uaEiZF8qzD8vrW91vvjbb', 79469284),
    '945B6605EE9AC922C81C3FCCDFB5B995FAC97923CEF190E4176B93553A00C542',
  ],
  [
    'escrow',
    escrowKey('rDtpgHpsUFu2dHC6fMZnwgZvNEDZ9MG9YK', 4466553),
    'EF540EC5CBCDF5CB3929C96CC540FC5856EF07AB9AF98F6C9BEBB30F0262D75F',
  ],
  [
    'payment channel',
    channelKey('rJnQrhRTXutuSwtrwxYiTkHn4Dtp8sF2LM', 'rUXYat4hW2M87gHoqKK7fC4cqrT9C6V7d7', 21),
    '15AB9EE9344C42C05164E6A1F2F08B35F35D7B9D66CCB9697452B0995C8F8242',
  ],
  [
    'NFT offer',
    nftOfferKey('rfFRmXUR1yfxeUfXj7WwKhETrtToYx1hYh', 1166462),
    '3D1C297DA5B831267CCF692F8A023688D6A4BD5AFAE9A746D5C4E0B15D256B29',
  ],
  [
    'pool',
    ammKey(native, { currency: 'USD', issuer: 'rhpHaFggC92ELty3n3yDEtuFgWxXWkUFET' }),
    'C7FD06649235AF4CABD8FA6D8BB0CAF6C6EA5038A74D0DDD5025290683636D02',
  ],
])('calculates the index of a real %s', (_, key, index) => expect(key).toBe(index));
