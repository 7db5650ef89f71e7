/**
 * `Platform` always says that this is an Android phone, because the back key, toasts and the events of the card reader
 * only exist there.
 */

type Choices<Value> = { android?: Value; native?: Value; default?: Value };

export const Platform = {
  OS: 'android',
  select<Value>(choices: Choices<Value>): Value | undefined {
    if ('android' in choices) return choices.android;
    return 'native' in choices ? choices.native : choices.default;
  },
} as const;
