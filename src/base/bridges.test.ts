/**
 * Tests of the small modules that connect the app to the phone's own ones.
 */
import { DeviceEventEmitter, PixelRatio, Platform } from 'react-native';
import { afterEach, expect, test, vi } from 'vitest';
import { RNTangemSdk } from '#/platform/modules/card-sdk';
import { DeviceUtilsModule } from '#/platform/modules/device-utils';
import { GetAppReadableVersion } from './app-utils';
import { TangemSdk } from './card';
import { HMAC256, SHA1, SHA256 } from './crypto';
import {
  GetBottomTabScale,
  GetDeviceLocaleSettings,
  GetDeviceUniqueId,
  GetElapsedRealtime,
  HasBottomNotch,
  HasTopNotch,
} from './device';
import { Preferences } from './preferences';
import { randomUUID } from './random';
import { StringTypeCheck } from './strings';

// The spies replace members of modules that all tests here share, so a leftover one would change
// the results of later tests. Globals stubbed with `vi.stubGlobal` aren't restored by this; the
// test that stubs one undoes it itself.
afterEach(() => vi.restoreAllMocks());

/**
 * Replaces the getter of `Platform.OS`, so code that reads it at each call sees the new system at
 * once. A test can therefore switch systems halfway.
 */
function runOn(system: 'android' | 'ios'): void {
  vi.spyOn(Platform, 'OS', 'get').mockReturnValue(system);
}

// "é" is two bytes in UTF-8 (C3 A9) but one in Latin-1, so another encoding would give a different
// hash. The HMAC row also fixes the order of the arguments: data first, then the key.
test.each([
  ['SHA-256', () => SHA256('é'), '4a99557e4033c3539de2eb65472017cad5f9557f7a0625a09f1c3f6e2ba69c4c'],
  ['SHA-1', () => SHA1('é'), 'bf15be717ac1b080b4f1c456692825891ff5073d'],
  [
    'HMAC',
    () => HMAC256('what do ya want for nothing?', 'Jefe'),
    '5bdcc146bf60754e6a042426089575c75a003f089d2739839dec58b964ec3843',
  ],
])('%s reads text as UTF-8 and returns lower-case hexadecimal', async (_, digest, hex) =>
  expect(await digest()).toBe(hex),
);

test('UUIDs have version 4 and are always different', () => {
  const made = Array.from({ length: 50 }, randomUUID);
  expect(made.every(StringTypeCheck.isValidUUID)).toBe(true);
  expect(new Set(made).size).toBe(50);
});

test('the id of the device stays the same', () => {
  const id = GetDeviceUniqueId();
  expect(id).toMatch(/^[0-9a-f]{16}$/);
  expect(GetDeviceUniqueId()).toBe(id);
});

// A missing key reads as `undefined`. The deletion at the end also leaves the key absent again, as
// the first expectation needs it.
test('keeps preferences until they are deleted', async () => {
  const { LATEST_VERSION_CODE } = Preferences.keys;
  expect(await Preferences.get(LATEST_VERSION_CODE)).toBeUndefined();
  await Preferences.set(LATEST_VERSION_CODE, '1.0.0');
  expect(await Preferences.get(LATEST_VERSION_CODE)).toBe('1.0.0');
  await Preferences.del(LATEST_VERSION_CODE);
  expect(await Preferences.get(LATEST_VERSION_CODE)).toBeUndefined();
});

test('the readable version contains the build number', () =>
  expect(GetAppReadableVersion()).toMatch(/^\d+\.\d+\.\d+\.\d+$/));

// The failure must not reach the caller. The start-up awaits these settings, and a rejection there
// would end in an alert instead of the first screen.
test('without a known language, the phone counts as American', async () => {
  vi.spyOn(DeviceUtilsModule, 'getLocalSetting').mockRejectedValue(new Error('broken'));
  expect(await GetDeviceLocaleSettings()).toEqual({
    delimiter: ',',
    languageCode: 'en',
    locale: 'en_US',
    separator: '.',
  });
});

// "C" names no language, so it gets the American format. Austrian German groups digits with a
// no-break space (U+00A0), which looks like an ordinary space in a failure message.
test.each([
  ['C', 'en_US', '1,234.5'],
  ['de-AT', 'de_AT', '1\u00a0234,5'],
])('a browser that names its language %s counts as %s', async (language, locale, written) => {
  vi.stubGlobal('navigator', { language });
  const { delimiter, separator, ...device } = await GetDeviceLocaleSettings();
  // Comes before the expectation, so that a failed comparison can't leave the stub in place for
  // the next row.
  vi.unstubAllGlobals();
  expect([device.locale, `1${delimiter}234${separator}5`]).toEqual([locale, written]);
});

// Unlike the locale, the clock has no fallback: the call rejects with its own message instead of
// "broken".
test('a clock that can not be read is an error', async () => {
  vi.spyOn(DeviceUtilsModule, 'getElapsedRealtime').mockRejectedValue(new Error('broken'));
  await expect(GetElapsedRealtime()).rejects.toThrow('Unable to fetch elapsed real time!');
});

// The columns after the ratio are the result for a scale of 0.9, the result without a scale, and
// whether there are notches. On iOS the first is 0.9 times the second, such as 4.5 × 0.9 = 4.05.
test.each([
  ['android', 3, 0, 0, false],
  ['ios', 3, 5.4, 6, true],
  ['ios', 2, 4.05, 4.5, true],
  ['ios', 1, 1.8, 2, true],
] as const)(
  'on %s with %i pixels a point, finds the sizes of tabs and notches',
  (system, ratio, scaled, plain, notches) => {
    runOn(system);
    vi.spyOn(PixelRatio, 'get').mockReturnValue(ratio);
    // Android gets the same insets, so its `false` depends on the system and not on missing
    // insets.
    vi.spyOn(DeviceUtilsModule, 'layoutInsets', 'get').mockReturnValue({ top: 47, bottom: 34 });
    // Compared approximately, because products with 0.9 may not be exact in floating point.
    expect(GetBottomTabScale(0.9)).toBeCloseTo(scaled);
    expect(GetBottomTabScale()).toBe(plain);
    expect([HasTopNotch(), HasBottomNotch()]).toEqual([notches, notches]);
  },
);

test('passes the derivation path to the card under a single name', async () => {
  const sign = vi.spyOn(RNTangemSdk, 'sign').mockResolvedValue({ signatures: 'AB' });
  const options = { cardId: 'CB01', walletPublicKey: '02', hashes: ['00'] };
  const path = "m/44'/144'/0'/0/0";
  await TangemSdk.sign({ ...options, hdPath: path });
  await TangemSdk.sign({ ...options, derivationPath: path });
  // Without a path, the options must pass unchanged.
  await TangemSdk.sign(options);
  expect(sign.mock.calls).toEqual([
    [{ ...options, derivationPath: path }],
    [{ ...options, derivationPath: path }],
    [options],
  ]);
});

test('only Android tells when the card reader is switched', () => {
  const heard = vi.fn();
  runOn('android');
  const subscription = TangemSdk.addListener('NFCStateChange', heard);
  DeviceEventEmitter.emit('NFCStateChange', { enabled: true });
  subscription?.remove();
  DeviceEventEmitter.emit('NFCStateChange', { enabled: false });
  // Only the first event counts, because the second was sent after the subscription had been
  // removed.
  expect(heard.mock.calls).toEqual([[{ enabled: true }]]);
  runOn('ios');
  expect(TangemSdk.addListener('NFCStateChange', heard)).toBeUndefined();
});
