/*
 * Renders the fee list to static markup and reads back each text with its colour, in the order
 * shown. The reserve and the asset's name are mocked, so limits and amounts don't depend on a
 * network.
 */
import { renderToStaticMarkup } from 'react-dom/server';
import { Text } from 'react-native';
import { beforeAll, expect, test, vi } from 'vitest';
import { AppStyles } from '#/app/theme';
import { NetworkService } from '#/ledger/network/network-service';
import { FeeList } from './fee-list';

/** The texts, each with its colour. */
const textsIn = (element: React.ReactNode) =>
  [...renderToStaticMarkup(element).matchAll(/[;"]color:([^;"]+)">([^<]+)/g)].map(([, color, text]) => [text, color]);

/**
 * Red is read from a rendered sample, so the test holds whatever value the theme gives it.
 */
const [[, red]] = textsIn(<Text style={AppStyles.colorRed}>Red</Text>) as [string[]];

beforeAll(() => {
  vi.spyOn(NetworkService, 'getNetworkReserve').mockReturnValue({ BaseReserve: 1, OwnerReserve: 0.2 });
  vi.spyOn(NetworkService, 'getNativeAsset').mockReturnValue('XRP');
});

test.each([
  ['usual fees', ['0.000012', '0.000015', '0.000025'], []],
  ['fees that are all high', ['3', '4', '5'], ['Low', '3 XRP', '4 XRP', '5 XRP']],
])('each level has its own name, and only the colour marks %s', (_, fees, marked) => {
  // The list takes drops: a fee of 3 XRP goes in as 3000000.
  const items = (['LOW', 'MEDIUM', 'HIGH'] as const).map((type, place) => ({
    type,
    value: String(Number(fees[place]) * 1_000_000),
  }));
  const texts = textsIn(<FeeList items={items} selectedItem={items[0]} transaction={{}} />);
  const [low, medium, high] = fees.map((fee) => `${fee} XRP`);
  expect(texts.map(([text]) => text)).toEqual(['Low', low, 'Medium', medium, 'High', high]);
  // The first level is selected, so its name turns red along with its amount. The others have only
  // a red amount.
  expect(texts.flatMap(([text, color]) => (color === red ? text : []))).toEqual(marked);
});
