/*
 * Tests the way from order books to a quote: `checkLiquidity` judges the offers of a simulated
 * node, `calculateOutcomes` and `calculateExchangeRate` turn a rate into texts, and
 * `LedgerExchange` joins them. The last test replaces the network and the backend by spies and
 * feeds the same simulated node into the whole chain.
 */
import { describe, expect, test, vi } from 'vitest';
import { LedgerService } from '#/ledger/network/ledger-service';
import { NetworkService } from '#/ledger/network/network-service';
import { BigNumber } from '#/platform/decimal';
import { BackendService } from '#/services/backend-service';
import { LedgerExchange } from './ledger-exchange';
import { checkLiquidity, type Trade } from './liquidity-check';
import { calculateExchangeRate, calculateOutcomes, MarketDirection } from './quote';

const token = { currency: 'USD', issuer: 'rPT1Sjq2YGrBMTttX4GZHjKu9dyfzbpAYe' };
const native = { currency: 'XRP' };
/**
 * The node writes native amounts as whole drops in a text, and tokens as objects with a `value`.
 */
const drops = (units: string) => new BigNumber(units).times(1_000_000).toFixed(0);
const usd = (value: string) => ({ ...token, value });
/**
 * `rates` is missing, so differences are percentages of the second price.
 */
const limits = { maxSpreadPercentage: 4, maxSlippagePercentage: 3, maxSlippagePercentageReverse: 3 };

interface Book {
  native: string;
  token: string;
}

/** Simulates a node that has one list of offers for each direction. */
const nodeWith =
  (sellers: Book[], buyers: Book[]) =>
  async (request: { command: string; taker_gets?: object }): Promise<unknown> => {
    // A taker who gets the token pays the native asset, and so meets the sellers of the token. In
    // the other book both amounts change sides.
    const givesToken = Object(request.taker_gets).currency === 'USD';
    const offers = (givesToken ? sellers : buyers).map((offer) => {
      const amounts = [drops(offer.native), usd(offer.token)];
      const [TakerPays, TakerGets] = givesToken ? amounts : amounts.reverse();
      return { TakerPays, TakerGets };
    });
    return { offers };
  };

const sell = (amount: string): Trade => ({ from: native, to: token, amount: new BigNumber(amount) });
/**
 * The amount is in tokens here, because a trade counts in the asset that is paid.
 */
const buy = (amount: string): Trade => ({ from: token, to: native, amount: new BigNumber(amount) });

describe('an exchange', () => {
  // The prices are 0.5 and 0.52 tokens for one native unit. The spread is 0.5 / 0.52, about 3.8%,
  // and passes the limit of 4%. Against 480 tokens it is 0.5 / 0.48, about 4.2%, and fails. The
  // other way it is exactly 4%, which is still allowed.
  const even = [{ native: '1000', token: '500' }];
  const near = [{ native: '1000', token: '520' }];
  test.each<[string, Trade, Book[], Book[], string, string[]]>([
    ['at a good price', sell('10'), even, near, '0.5', []],
    ['the other way', buy('10'), near, even, '2', []],
    ['with a wide spread', sell('10'), even, [{ native: '1000', token: '480' }], '0.5', ['MAX_SPREAD_EXCEEDED']],
    [
      'that moves the price',
      sell('100'),
      [
        { native: '60', token: '30' },
        { native: '80', token: '36' },
      ],
      near,
      '0.471428571428571',
      ['MAX_SLIPPAGE_EXCEEDED'],
    ],
    ['against a huge offer', sell('10'), [{ native: '777777.777776', token: '388888.888888' }], near, '0.5', []],
    ['without offers', sell('10'), [], near, '', ['REQUESTED_LIQUIDITY_NOT_AVAILABLE']],
    ['without a way back', sell('10'), even, [], '0.5', ['REVERSE_LIQUIDITY_NOT_AVAILABLE']],
    [
      'beyond the book',
      sell('1001'),
      even,
      near,
      '0.5',
      ['REQUESTED_LIQUIDITY_NOT_AVAILABLE', 'REVERSE_LIQUIDITY_NOT_AVAILABLE'],
    ],
  ])('%s', async (_, trade, sellers, buyers, rate, errors) => {
    const liquidity = await checkLiquidity(trade, limits, nodeWith(sellers, buyers));
    expect(liquidity.errors).toEqual(errors);
    // Cuts endless decimals. Selling 100 needs both offers, which count completely: 66 / 140 =
    // 0.47142857…, about 6% away from the best price of 0.5.
    expect(liquidity.rate?.decimalPlaces(15, BigNumber.ROUND_DOWN).toFixed() ?? '').toBe(rate);
  });

  // The unusable offers come first and some promise 9 tokens for one unit, so counting one of them
  // would change the rate of 0.5.
  test('ignores offers that have expired or have no funds', async () => {
    const offers = [
      { TakerPays: drops('1'), TakerGets: usd('9'), Expiration: 1 },
      { TakerPays: drops('1'), TakerGets: usd('9'), taker_gets_funded: usd('0'), taker_pays_funded: '0' },
      { TakerPays: 'much', TakerGets: null },
      null,
      { TakerPays: drops('100'), TakerGets: usd('50') },
    ];
    const { rate } = await checkLiquidity(sell('10'), {}, async () => ({ offers }));
    expect(rate?.toFixed()).toBe('0.5');
  });

  test('rejects when the node returns no order book', async () => {
    await expect(checkLiquidity(sell('1'), {}, async () => ({ error: 'noNetwork' }))).rejects.toThrow('no order book');
    // A node that never answers must not block the caller, so the short time limit has to reject.
    const silence = () => new Promise(() => undefined);
    await expect(checkLiquidity(sell('1'), { timeoutSeconds: 0.01 }, silence)).rejects.toThrow('Timeout fetching');
  });
});

// With 3% slippage, 5 tokens become 5 / 1.03 = 4.85436893. Tokens keep 8 decimals and native
// amounts 6, so a tiny result becomes 0. The shown rate is in tokens for one native unit in both
// directions: a rate of 2 when buying is shown as 0.5.
test.each<[string, string, MarketDirection, string, string, string]>([
  ['10', '0.5', 'SELL', '5', '4.85436893', '0.5'],
  ['10', '2', 'BUY', '20', '19.417476', '0.5'],
  ['0.000001', '0.0005', 'SELL', '0', '0', '0.0005'],
  ['100', '0.01234', 'SELL', '1.234', '1.19805825', '0.0123'],
  ['', '0.5', 'SELL', '0', '0', '0.5'],
])('%s at a rate of %s (%s)', (amount, rate, direction, expected, minimum, shown) => {
  expect(calculateOutcomes(amount, new BigNumber(rate), direction, 3)).toEqual({ expected, minimum });
  expect(calculateExchangeRate(new BigNumber(rate), MarketDirection[direction])).toBe(shown);
});

// With a fee of 5%, typing 105 tokens trades 105 / 1.05 = 100, which bring 200 native units.
// Whoever pays the native asset owes no such fee, so all 105 are traded.
test.each<[MarketDirection, string, string]>([
  ['BUY', '100', '200'],
  ['SELL', '105', '52.5'],
])(
  "the issuer's fee for sold tokens is part of the amount that people type: %s",
  async (direction, offered, expected) => {
    const even = [{ native: '1000', token: '500' }];
    const ask = nodeWith(even, even);
    vi.spyOn(NetworkService, 'getNativeAsset').mockReturnValue('XRP');
    vi.spyOn(NetworkService, 'ask').mockImplementation((request) => ask(request as never) as never);
    // Without an answer from the backend, the usual limits apply.
    vi.spyOn(BackendService, 'getLiquidityBoundaries').mockRejectedValue(new Error('offline'));
    vi.spyOn(LedgerService, 'getAccountTransferRate').mockResolvedValue(5);
    const quote = await new LedgerExchange(token).getQuote(direction, '105');
    expect(quote).toMatchObject({ amount: '105', offered, expected, errors: [] });
  },
);
