/**
 * The types of all screens' props.
 */
import type { AppScreens } from '#/base/constants';
import type { Options } from '#/platform/navigation';

/**
 * The props of each screen, by its id. The registry of screens extends this interface, because this file can't import
 * the screens.
 */
// biome-ignore lint/suspicious/noEmptyInterface: it is there to be extended.
export interface ScreenProps {}

type Leaves<Branch> = Branch extends string ? Branch : { [Key in keyof Branch]: Leaves<Branch[Key]> }[keyof Branch];
export type ScreenId = Leaves<typeof AppScreens>;

/** Props that the shell adds. */
type OwnProps = 'componentId' | 'componentType' | 'timestamp';
type Given<Props> = Props extends unknown ? Omit<Props, OwnProps> : never;

type PropsArgument<Props> = keyof Props extends never
  ? [props?: Record<string, never>]
  : object extends Props
    ? [props?: Props]
    : [props: Props];

/**
 * The arguments for opening a screen: its props, which are optional if the screen needs none, and options for the
 * shell.
 */
export type ShowArguments<Id extends ScreenId> = Id extends keyof ScreenProps
  ? [...PropsArgument<Given<ScreenProps[Id]>>, options?: Options]
  : [props: { 'This screen is missing in more-screens.ts': Id }, options?: Options];
