/**
 * The code of the native asset, such as "XRP". In binary it is 20 zero bytes on every network, so the codec has to be
 * told which name to use. The setting is shared by the whole process.
 */
let current = 'XRP';

export const nativeAsset = {
  get: (): string => current,
  set(code: string): void {
    current = code;
  },
};
