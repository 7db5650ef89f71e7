/**
 * Animations. They always run in JavaScript: a browser has no native driver, and asking for one causes a warning.
 */
import { Animated as WebAnimated } from 'react-native-web';
import { wantsLessMotion } from '#/platform/less-motion';
import { Image } from './image';
import { Text } from './text';

// The library looks for the global object of phones when a timed animation is stopped.
Object.assign(globalThis, { global: globalThis });

const inScript = <Config extends object>(config: Config): Config => ({ ...config, useNativeDriver: false });

const timing: typeof WebAnimated.timing = (value, config) => WebAnimated.timing(value, inScript(config));

/** Moves things at once for people who want less motion. The springs of the app only animate numbers. */
const spring: typeof WebAnimated.spring = (value, config) =>
  wantsLessMotion()
    ? timing(value, { toValue: config.toValue as number, duration: 0, useNativeDriver: false })
    : WebAnimated.spring(value, inScript(config));
const decay: typeof WebAnimated.decay = (value, config) => WebAnimated.decay(value, inScript(config));
const event: typeof WebAnimated.event = (mapping, config) =>
  WebAnimated.event(mapping, { ...config, useNativeDriver: false });

export const Animated = {
  ...WebAnimated,
  Image: WebAnimated.createAnimatedComponent(Image),
  Text: WebAnimated.createAnimatedComponent(Text),
  timing,
  spring,
  decay,
  event,
};
