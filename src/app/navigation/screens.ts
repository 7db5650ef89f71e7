/**
 * Which screens there are, and what each wants to be given.
 */
import type { AppScreens } from '#/base/constants';
import type { Options } from '#/platform/navigation';

/** Props by screen id. The registry of screens fills it: the screens stand above this floor. */
// biome-ignore lint/suspicious/noEmptyInterface: it is there to be extended.
export interface ScreenProps {}

type Leaves<Branch> = Branch extends string ? Branch : { [Key in keyof Branch]: Leaves<Branch[Key]> }[keyof Branch];
export type ScreenId = Leaves<typeof AppScreens>;

/** What the shell adds by itself. */
type OwnProps = 'componentId' | 'componentType' | 'timestamp';
type Given<Props> = Props extends unknown ? Omit<Props, OwnProps> : never;

type PropsArgument<Props> = keyof Props extends never
  ? [props?: Record<string, never>]
  : object extends Props
    ? [props?: Props]
    : [props: Props];

/** The props, which may be left out where the screen needs none, and options for the shell. */
export type ShowArguments<Id extends ScreenId> = Id extends keyof ScreenProps
  ? [...PropsArgument<Given<ScreenProps[Id]>>, options?: Options]
  : [props?: object, options?: Options];
