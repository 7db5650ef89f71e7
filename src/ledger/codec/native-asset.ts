/**
 * The code of the native asset, such as "XRP". In binary form it is 20 zero bytes on every network, so the codec must be
 * told which name they go by. One setting for the whole process.
 */
let current = 'XRP';

export const nativeAsset = {
  get: (): string => current,
  set(code: string): void {
    current = code;
  },
};
