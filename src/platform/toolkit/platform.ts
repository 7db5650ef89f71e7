/**
 * The app runs as on an Android phone: the back key, the toast and the events of the card reader exist only there.
 */

type Choices<Value> = { android?: Value; native?: Value; default?: Value };

export const Platform = {
  OS: 'android',
  select<Value>(choices: Choices<Value>): Value | undefined {
    if ('android' in choices) return choices.android;
    return 'native' in choices ? choices.native : choices.default;
  },
} as const;
